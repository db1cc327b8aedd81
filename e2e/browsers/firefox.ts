/*
 * Starts Firefox and wraps its WebDriver BiDi connection as a remote browser. The program prints
 * the address it listens on, a WebSocket is opened there, and a session has to exist before any
 * other command. All commands then go to the first browsing context, whose id is read once at the
 * start. Commands and replies share one socket and are paired by a running number.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { startProgram } from './program';
import type { RemoteBrowser } from './remote-browser';

interface Reply {
  id?: number;
  type: 'success' | 'error' | 'event';
  result?: unknown;
  message?: string;
}

/** A new Firefox with an empty profile, driven by WebDriver BiDi. */
export async function startFirefox(): Promise<RemoteBrowser> {
  const profile = await mkdtemp(path.join(tmpdir(), 'quivane-firefox-'));
  // Port 0 lets the system choose a free one, which is why the address must be read from the
  // output below.
  const args = ['--headless', '--remote-debugging-port=0', '--profile', profile];
  const program = startProgram('firefox-esr', args);
  const address = await program.printed(/BiDi listening on (\S+)/);
  const send = await connect(`${address}/session`);

  const { capabilities } = (await send('session.new', { capabilities: {} })) as {
    capabilities: { browserVersion: string };
  };
  const { contexts } = (await send('browsingContext.getTree', {})) as {
    contexts: [{ context: string }];
  };
  const { context } = contexts[0];
  await send('browsingContext.setViewport', { context, viewport: { width: 1440, height: 900 } });

  return {
    name: `Firefox ${capabilities.browserVersion}`,
    open: async (url) => void (await send('browsingContext.navigate', { context, url })),
    reload: async () => void (await send('browsingContext.reload', { context })),
    back: async () => void (await send('browsingContext.traverseHistory', { context, delta: -1 })),
    async run(body) {
      // The body becomes a function so that it may use return. A body that returns nothing gives
      // undefined, which JSON.stringify would not turn into text; "?? null" makes it "null", so
      // the caller gets null.
      const expression = `JSON.stringify((() => { ${body} })() ?? null)`;
      const params = { expression, target: { context }, awaitPromise: false };
      const { result } = (await send('script.evaluate', params)) as { result?: { value: string } };
      if (!result) throw new Error('The script failed in the page.');
      return JSON.parse(result.value) as unknown;
    },
    perform: async (actions) => void (await send('input.performActions', { context, actions })),
    async close() {
      // Stopping resolves once the process has ended. Only then can its profile be deleted without
      // Firefox still writing to it.
      await program.stop();
      await rm(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

async function connect(url: string) {
  const socket = new WebSocket(url);
  const waiting = new Map<number, (reply: Reply) => void>();
  socket.onmessage = ({ data }) => {
    const reply = JSON.parse(data as string) as Reply;
    // Events carry no id and are dropped here, as nobody waits for them.
    if (reply.id !== undefined) waiting.get(reply.id)?.(reply);
  };
  await new Promise((resolve, reject) => {
    socket.onopen = resolve;
    socket.onerror = reject;
  });

  let last = 0;
  return async (method: string, params: object): Promise<unknown> => {
    const id = ++last;
    // The resolver is stored before the message is sent, so a reply always finds it.
    const answered = new Promise<Reply>((resolve) => waiting.set(id, resolve));
    socket.send(JSON.stringify({ id, method, params }));
    const { type, result, message } = await answered;
    waiting.delete(id);
    if (type === 'error') throw new Error(`${method}: ${message}`);
    return result;
  };
}
