import type { BrowserOpenOptions, BrowserPlugin } from './app-plugins';

/** Opens tabs. Nothing tells a page about what becomes of them. */
export class WebBrowser implements BrowserPlugin {
  private lastTab: Window | null = null;

  async open({ url, windowName = '_blank' }: BrowserOpenOptions): Promise<void> {
    this.lastTab = window.open(url, windowName);
    // Otherwise the opened page could send our own tab elsewhere.
    if (this.lastTab?.opener) this.lastTab.opener = null;
  }

  async close(): Promise<void> {
    this.lastTab?.close();
  }

  async addListener() {
    return { remove: async () => undefined };
  }

  async removeAllListeners(): Promise<void> {}
}
