/*
 * Runs the desktop bridge and its stores against a fake shell, which records what is sent and lets
 * a test emit messages on a channel. A test starts the bridge, reads the recorded envelopes and
 * answers on the reply channel built from a request's id. Time is faked, so the repeated question
 * about the reader goes out only when a test advances the clock and does not mix with the store
 * requests.
 */
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, isEmpty } from 'rxjs';
import { DESKTOP_SHELL } from '#platform';
import { TestDesktopShell } from '#platform/testing';
import { DesktopBridgeService, type RebroadcastMessage } from './desktop-bridge-service';
import type { StoreRequest } from './desktop-store';

describe('DesktopBridgeService', () => {
  let shell: TestDesktopShell;
  const envelopes = () => shell.sent.map(({ args }) => args[0] as RebroadcastMessage);
  // A store request is the first argument inside the envelope, which is itself the first argument
  // of the shell's send.
  const requests = () => envelopes().map(({ args }) => args[0] as StoreRequest);

  function start(...providers: Provider[]): DesktopBridgeService {
    return TestBed.configureTestingModule({ providers }).inject(DesktopBridgeService);
  }

  beforeEach(() => {
    shell = new TestDesktopShell();
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('is ready at once, and silent, in a browser', async () => {
    const bridge = start();
    bridge.broadcast('anything');
    expect(await firstValueFrom(bridge.isDesktopShell$)).toBe(false);
    expect(await firstValueFrom(bridge.on('card').pipe(isEmpty()))).toBe(true);
    expect(bridge.store()).toBeUndefined();
  });

  it('gets ready even when the shell cannot be reached', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const refuse = () => {
      throw new Error('no module');
    };
    // The handshake is async, so what connect throws becomes a rejection, which the constructor
    // catches and logs; ready() therefore still resolves.
    await start({ provide: DESKTOP_SHELL, useValue: refuse }).ready();
    expect(log).toHaveBeenCalledOnce();
  });

  it('asks every window for the reader until it is ready', async () => {
    const ready = vi.fn();
    void start(shell.provider).ready().then(ready);
    await vi.advanceTimersByTimeAsync(2000);
    expect(ready).not.toHaveBeenCalled();
    shell.emit('mtga-reader-ready');
    await vi.advanceTimersByTimeAsync(2000);
    expect(ready).toHaveBeenCalled();
    const question = { channel: 'mtga-reader-status', args: [], source: location.pathname };
    // Questions go out every 500 ms, so the first 2000 ms hold four. The next 2000 ms add none,
    // because the ready message ended the interval.
    expect(shell.sent).toEqual(Array(4).fill({ channel: 'global-rebroadcast', args: [question] }));
  });

  it('gives each store request its own reply', async () => {
    // No wait for ready() is needed: the handshake connects the shell before its first await, thus
    // before start returns.
    const store = start(shell.provider).store('user-decks.dat');
    const replies = Promise.all([store.get('a'), store.getDocument(), store.setDocument({ a: 1 })]);
    // Requests are sent during the calls themselves, so their ids can be read here, in call order,
    // before any reply.
    const [entry, whole, write] = requests();
    // Replies come in reverse order, and both reads share the word "get", so only the id can tell
    // them apart.
    shell.emit(`store-set-resp-${write?.id}`, 'written');
    shell.emit(`store-get-resp-${whole?.id}`, 'whole');
    shell.emit(`store-get-resp-${entry?.id}`, 'entry');
    expect(await replies).toEqual(['entry', 'whole', 'written']);
    expect(whole).not.toHaveProperty('key');
    expect(write).toMatchObject({ name: 'user-decks.dat', key: null, value: { a: 1 } });
  });

  it('follows an entry until the subscriber leaves, and then tells the shell', () => {
    const values: unknown[] = [];
    const store = start(shell.provider).store('settings');
    const subscription = store.getObservable('a').subscribe((value) => values.push(value));
    const replies = `store-subscribe-resp-${requests()[0]?.id}`;
    shell.emit(replies, 1);
    shell.emit(replies, 2);
    subscription.unsubscribe();
    expect(values).toEqual([1, 2]);
    // Leaving must also remove the listener in the shell, not just silence the subscriber.
    expect([...shell.listeners].map(({ channel }) => channel)).not.toContain(replies);
    expect(envelopes()).toMatchObject([
      { target: 'workers', channel: 'store-subscribe' },
      { target: 'workers', channel: `${replies}-unsubscribe`, args: [requests()[0]] },
    ]);
  });
});
