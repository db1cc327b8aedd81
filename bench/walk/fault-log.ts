import type { Page } from '@playwright/test';

const STEPS_IN_TRACE = 8;

/** Requests that were refused, blocked or offline, and URLs of decks that the walk has deleted. */
const HANDLED =
  /^Failed to load resource|FAILED http|http -->>>.* Status: 0 |Could not locate .* requested decks/;

/** Prints each fault once, with the steps that led to it. */
export class FaultLog {
  readonly steps: string[] = [];
  private readonly faults = new Set<string>();

  constructor(private readonly seed: string) {}

  get count(): number {
    return this.faults.size;
  }

  /** Faults with the same `key` count as one. */
  report(fault: string, key = fault): void {
    if (this.faults.has(key)) return;
    this.faults.add(key);
    const trace = this.steps.slice(-STEPS_IN_TRACE).map((step) => `\n    ${step}`);
    console.log(`FAULT at step ${this.steps.length}\n  ${fault}\n  after${trace.join('')}`);
  }

  async reportScreen(page: Page, fault: string): Promise<void> {
    this.report(`${fault} on ${page.url()}`, `${fault} on ${new URL(page.url()).pathname}`);
    await page.screenshot({ path: `.cache/walk/${this.seed}-${this.steps.length}.png` });
  }

  /** Reports what the page throws or logs as an error. */
  watch(page: Page): void {
    page.on('pageerror', (error) => this.report(`threw ${error.stack}`));
    page.on('console', (message) => {
      if (message.type() === 'error' && !HANDLED.test(message.text())) this.report(message.text());
    });
  }
}
