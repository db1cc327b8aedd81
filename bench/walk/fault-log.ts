import type { Page } from '@playwright/test';
import { appendFileSync, mkdirSync, writeFileSync } from 'node:fs';

const STEPS_IN_TRACE = 8;

/** Requests that were refused, blocked or offline, and URLs of decks that the walk has deleted. */
const HANDLED =
  /^Failed to load resource|^TypeError: Failed to fetch\n|FAILED http|http -->>>.* Status: 0 |Could not locate .* requested decks/;

const FOLDER = '.cache/walk';

/** Prints each fault once, with the steps that led to it. All steps go to `.cache/walk/SEED.log`. */
export class FaultLog {
  private readonly steps: string[] = [];
  private readonly faults = new Set<string>();
  private readonly file: string;

  constructor(private readonly seed: string) {
    this.file = `${FOLDER}/${seed}.log`;
    mkdirSync(FOLDER, { recursive: true });
    writeFileSync(this.file, '');
  }

  get length(): number {
    return this.steps.length;
  }

  get count(): number {
    return this.faults.size;
  }

  add(step: string): void {
    this.steps.push(step);
    appendFileSync(this.file, `${this.steps.length} ${step}\n`);
  }

  /** Faults with the same `key` count as one. */
  report(fault: string, key = fault): void {
    if (this.faults.has(key)) return;
    this.faults.add(key);
    const trace = this.steps.slice(-STEPS_IN_TRACE).map((step) => `\n    ${step}`);
    const text = `FAULT at step ${this.steps.length}\n  ${fault}`;
    console.log(`${text}\n  after${trace.join('')}`);
    appendFileSync(this.file, `${text}\n`);
  }

  async reportScreen(page: Page, fault: string): Promise<void> {
    this.report(`${fault} on ${page.url()}`, `${fault} on ${new URL(page.url()).pathname}`);
    await page.screenshot({ path: `${FOLDER}/${this.seed}-${this.steps.length}.png` });
  }

  /** Reports what the page throws or logs as an error. */
  watch(page: Page): void {
    page.on('pageerror', (error) => this.report(`threw ${error.stack}`));
    page.on('console', (message) => {
      if (message.type() === 'error' && !HANDLED.test(message.text())) this.report(message.text());
    });
  }
}
