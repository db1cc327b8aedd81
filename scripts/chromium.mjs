import { existsSync } from 'node:fs';
import path from 'node:path';

// The headless shell comes first: it takes half the processor time of the whole browser.
const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];

/** The browser that `CHROMIUM` names, else the first on the PATH; none means Playwright's own. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  const candidates = NAMES.flatMap((name) => folders.map((folder) => path.join(folder, name)));
  return process.env.CHROMIUM || candidates.find((file) => existsSync(file));
}
