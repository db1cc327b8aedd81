import { setTimeout as sleep } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { RemoteBrowser } from './remote-browser';

const PATIENCE = 30_000;
/** What has not moved for so long stands still. */
const STILL = 100;

/** An element by its CSS selector and a part of its text or label, as people can see it. */
export interface Target {
  selector: string;
  text?: string;
}

/** The page of a remote browser as its user meets it: one looks, clicks and types. */
export class RemotePage {
  constructor(private readonly browser: RemoteBrowser) {}

  /** Waits until the element stands still in view and nothing covers it, and gives its middle. */
  async find({ selector, text = '' }: Target): Promise<{ x: number; y: number }> {
    const label = JSON.stringify(text.toLowerCase());
    const look = `
      for (const element of document.querySelectorAll(${JSON.stringify(selector)})) {
        const label = element.getAttribute('aria-label') ?? element.textContent;
        if (!label.toLowerCase().includes(${label})) continue;
        const { x, y, width, height } = element.getBoundingClientRect();
        const middle = { x: Math.round(x + width / 2), y: Math.round(y + height / 2) };
        const top = document.elementFromPoint(middle.x, middle.y);
        if (width && top && (element.contains(top) || top.contains(element))) return middle;
      }`;
    let point: unknown;
    for (let before: unknown; !point || !isDeepStrictEqual(point, before); await sleep(STILL)) {
      before = point;
      point = await this.until(`"${text || selector}"`, look);
    }
    return point as { x: number; y: number };
  }

  async click(target: Target): Promise<void> {
    const { x, y } = await this.find(target);
    const button = 0;
    const actions = [
      { type: 'pointerMove', x, y, duration: 0 },
      { type: 'pointerDown', button },
      { type: 'pointerUp', button },
    ];
    await this.browser.perform([{ type: 'pointer', id: 'mouse', actions }]);
  }

  /** Types where the focus is; "\uE007" is Enter. */
  async type(text: string): Promise<void> {
    const actions = [...text].flatMap((value) => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ]);
    await this.browser.perform([{ type: 'key', id: 'keyboard', actions }]);
  }

  /** Tries a function's body in the page until it gives something. */
  async until(what: string, body: string): Promise<unknown> {
    const end = Date.now() + PATIENCE;
    while (Date.now() < end) {
      // While one page gives way to the next, there is none to ask.
      const found = await this.browser.run(body).catch(() => null);
      if (found) return found;
      await sleep(20);
    }
    const shown = await this.browser.run('return location.href + "\\n" + document.body.innerText');
    throw new Error(`Waited in vain for ${what} at ${String(shown).slice(0, 500)}`);
  }
}
