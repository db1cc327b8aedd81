import type { Browser, CDPSession } from '@playwright/test';
import { NAME_HELPER } from './browser';

interface Reply {
  id: number;
  result?: unknown;
  error?: { message: string };
}

/**
 * A tab that Playwright doesn't watch. Playwright switches on the browser's Network domain, for
 * which Chromium parses a page's main script once more.
 */
export class UnwatchedTab {
  private readonly waiting = new Map<number, PromiseWithResolvers<unknown>>();
  private lastId = 0;

  private constructor(
    private readonly browser: CDPSession,
    private readonly targetId: string,
    private readonly sessionId: string,
  ) {
    browser.on('Target.receivedMessageFromTarget', ({ sessionId: from, message }) => {
      if (from === sessionId) this.receive(JSON.parse(message) as Reply);
    });
  }

  static async open(browser: CDPSession, browserContextId: string): Promise<UnwatchedTab> {
    const { targetId } = await browser.send('Target.createTarget', {
      url: 'about:blank',
      browserContextId,
    });
    // In the flat mode only Playwright would get the replies.
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: false });
    const tab = new UnwatchedTab(browser, targetId, sessionId);
    // Without it Chromium runs no script ahead of a page's own.
    await tab.send('Page.enable', {});
    await tab.addInitScript(NAME_HELPER);
    return tab;
  }

  /** Sends a command of the DevTools protocol. */
  async send(method: string, params: object): Promise<unknown> {
    const reply = Promise.withResolvers<unknown>();
    const id = ++this.lastId;
    this.waiting.set(id, reply);
    const message = JSON.stringify({ id, method, params });
    await this.browser.send('Target.sendMessageToTarget', { sessionId: this.sessionId, message });
    return reply.promise;
  }

  /** Has each page run a script before its own. */
  async addInitScript(source: string): Promise<void> {
    await this.send('Page.addScriptToEvaluateOnNewDocument', { source });
  }

  /** Runs a function in the page, which knows nothing from outside itself. */
  async evaluate<T>(work: () => T | Promise<T>): Promise<T> {
    const { result, exceptionDetails } = (await this.send('Runtime.evaluate', {
      expression: `(${String(work)})()`,
      awaitPromise: true,
      returnByValue: true,
    })) as { result: { value: T }; exceptionDetails?: object };
    if (exceptionDetails) throw new Error(JSON.stringify(exceptionDetails));
    return result.value;
  }

  async close(): Promise<void> {
    await this.browser.send('Target.closeTarget', { targetId: this.targetId });
  }

  private receive({ id, result, error }: Reply): void {
    const reply = this.waiting.get(id);
    this.waiting.delete(id);
    if (error) reply?.reject(new Error(error.message));
    else reply?.resolve(result);
  }
}

/** Works with tabs that share a profile, which is new and gone afterwards. */
export async function withNewProfile<T>(
  browser: Browser,
  work: (openTab: () => Promise<UnwatchedTab>) => Promise<T>,
): Promise<T> {
  const session = await browser.newBrowserCDPSession();
  const { browserContextId } = await session.send('Target.createBrowserContext');
  try {
    return await work(() => UnwatchedTab.open(session, browserContextId));
  } finally {
    await session.send('Target.disposeBrowserContext', { browserContextId });
  }
}
