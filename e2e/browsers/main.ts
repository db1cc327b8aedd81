// "npm run browsers": one short journey in Firefox and in WebKit, the engine of Safari.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { ensureBuild } from '../../scripts/builds.mjs';
import { installPackages } from '../../scripts/install-packages.mjs';
import { startServer } from '../support/server';
import { startFirefox } from './firefox';
import { journey } from './journey';
import { startWebKit } from './webkit';

const PACKAGES = {
  'firefox-esr': 'firefox-esr',
  WebKitWebDriver: 'webkit2gtk-driver',
  Xvfb: 'xvfb',
};

const folders = (process.env['PATH'] ?? '').split(path.delimiter);
/**
 * A package counts as missing when no folder of PATH holds its program. If only Xvfb is not found,
 * the list is just "xvfb".
 */
const missing = Object.entries(PACKAGES)
  .filter(([program]) => !folders.some((folder) => existsSync(path.join(folder, program))))
  .map(([, name]) => name);
if (missing.length) {
  console.log(`Installing ${missing.join(', ')} …`);
  installPackages(...missing);
}

await ensureBuild('app');
const server = await startServer('dist/app');
for (const start of [startFirefox, startWebKit]) {
  const browser = await start();
  let step = '';
  try {
    console.log(`\n${browser.name}`);
    // The loop assigns to the variable declared outside the try, so the catch below can name the
    // step that was running.
    for await (step of journey(browser, server)) console.log(`  ${step}`);
    console.log('  passed');
  } catch (error) {
    console.log(`  FAILED at "${step}": ${String(error)}`);
    // Setting the code instead of exiting lets the browser close, the next one have its turn and
    // the server stop, while the run still ends as failed.
    process.exitCode = 1;
  } finally {
    await browser.close();
  }
}
await server.stop();
