import { type StoreRequest, TestStores } from './test-stores';

type Listener = (event: unknown, payload: unknown) => void;

interface Envelope {
  target?: string;
  channel: string;
  args: unknown[];
}

/** Stands in for the desktop shell's main process. Its windows are the frames of one page. */
export class TestShell {
  private readonly windows = new Map<string, Map<string, Set<Listener>>>();
  readonly stores = new TestStores((channel, value) => this.send(channel, value));

  /** @param onMessage Hears what the windows send to the main process, and what they broadcast. */
  constructor(
    private readonly database: unknown,
    private readonly onMessage: (channel: string, payload: unknown, from: string) => void,
  ) {}

  /** The message channel of a window that has just been loaded. */
  connect(name: string) {
    const listeners = new Map<string, Set<Listener>>();
    this.windows.set(name, listeners);
    return {
      on: (channel: string, listener: Listener) =>
        listeners.set(channel, (listeners.get(channel) ?? new Set()).add(listener)),
      removeListener: (channel: string, listener: Listener) =>
        listeners.get(channel)?.delete(listener),
      send: (channel: string, payload: unknown) =>
        this.receive(channel, structuredClone(payload), name),
      sendSync: (channel: string) =>
        channel === 'get-arena-db' ? structuredClone(this.database) : 'stage',
    };
  }

  /** Delivers a copy in a later task, to one window or to all. */
  send(channel: string, payload?: unknown, target?: string): void {
    for (const [name, listeners] of this.windows) {
      if (target && target !== name) continue;
      const copy = structuredClone(payload);
      setTimeout(() => listeners.get(channel)?.forEach((listener) => listener({}, copy)));
    }
  }

  private receive(sentOn: string, payload: unknown, from: string): void {
    if (sentOn !== 'global-rebroadcast') return this.onMessage(sentOn, payload, from);
    const { target, channel, args } = payload as Envelope;
    if (target === 'workers') return this.stores.handle(channel, args[0] as StoreRequest);
    if (channel === 'mtga-reader-status') return this.send('mtga-reader-ready', true, from);
    this.send(channel, args[0], target);
    this.onMessage(channel, args[0], from);
  }
}
