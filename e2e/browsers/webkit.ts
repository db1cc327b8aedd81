/*
 * Starts a virtual screen, the WebKit driver on that screen and, through the driver, the
 * MiniBrowser, then wraps them as a remote browser. Each start needs something from the one
 * before: the driver takes the display number, and the session waits until the driver answers.
 * Commands are plain HTTP requests below the session's path, and closing undoes the chain in
 * reverse.
 */
import { globSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { startProgram } from './program';
import type { RemoteBrowser } from './remote-browser';

/** WebKit's small test browser, in a private window on a screen that nobody sees. */
export async function startWebKit(): Promise<RemoteBrowser> {
  // Xvfb chooses a free display itself and writes its number to descriptor 1, its standard output.
  // The pattern below asks for the line break too, so that a number printed only in part is not
  // taken.
  const screen = startProgram('Xvfb', ['-displayfd', '1', '-screen', '0', '1440x900x24']);
  const display = await screen.printed(/^(\d+)\n/m);
  const port = await freePort();
  const driver = startProgram('WebKitWebDriver', [`--port=${port}`], { DISPLAY: `:${display}` });
  const send = async (method: string, path: string, body?: object): Promise<unknown> => {
    const url = `http://127.0.0.1:${port}/session${path}`;
    const signal = AbortSignal.timeout(60_000);
    const reply = await fetch(url, { method, body: body && JSON.stringify(body), signal });
    const { value } = (await reply.json()) as { value: unknown };
    if (!reply.ok) throw new Error(`${path}: ${JSON.stringify(value)}`);
    return value;
  };
  // Any HTTP answer will do here, as fetch rejects only when no connection or reply comes about.
  await until(() => fetch(`http://127.0.0.1:${port}/status`));

  const browserOptions = { binary: findMiniBrowser(), args: ['--automation'] };
  const { sessionId, capabilities } = (await send('POST', '', {
    capabilities: {
      alwaysMatch: { pageLoadStrategy: 'none', 'webkitgtk:browserOptions': browserOptions },
    },
  })) as { sessionId: string; capabilities: { browserVersion: string } };
  // Can be used only once the session exists, since its id is part of each path.
  const act = async (path: string, body: object = {}) => send('POST', `/${sessionId}${path}`, body);
  await act('/window/rect', { x: 0, y: 0, width: 1440, height: 900 });

  return {
    name: `WebKitGTK ${capabilities.browserVersion}`,
    open: async (url) => void (await act('/url', { url })),
    reload: async () => void (await act('/refresh')),
    back: async () => void (await act('/back')),
    run: (body) => act('/execute/sync', { script: body, args: [] }),
    perform: async (actions) => void (await act('/actions', { actions })),
    async close() {
      // A failure to end the session is ignored, so that the driver and the screen are still
      // stopped.
      await send('DELETE', `/${sessionId}`).catch(() => undefined);
      await driver.stop();
      await screen.stop();
    },
  };
}

function findMiniBrowser(): string {
  const [file] = globSync('/usr/lib/*/webkit2gtk-4.*/MiniBrowser');
  if (!file) throw new Error('There is no MiniBrowser beside the WebKit driver.');
  return file;
}

function freePort(): Promise<number> {
  return new Promise((resolve) => {
    // Port 0 makes the system pick a free port. The number is given out only after this server has
    // closed, so that the driver can listen there.
    const server = createServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo;
      server.close(() => resolve(port));
    });
  });
}

async function until(attempt: () => Promise<unknown>): Promise<void> {
  // With a pause of 100 ms after each of up to 100 failed tries, this gives up after 10 seconds
  // plus the time the tries take.
  for (let tries = 0; tries < 100; tries++) {
    if (await attempt().catch(() => false)) return;
    await sleep(100);
  }
  throw new Error('The WebKit driver does not answer.');
}
