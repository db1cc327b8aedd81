/*
 * Drives the channel with a fake broadcast channel and fake locks, so that each test decides when
 * a count of the tabs ends and what it finds. Every post starts a count, and the tests compare
 * what was really sent before and after the answers.
 */
import { BrowserTabChannel } from './browser-tab-channel';

/** A tab whose counts of the open tabs are answered by hand, oldest first. */
async function openTab() {
  const posted: unknown[] = [];
  const counts: ((snapshot: LockManagerSnapshot | Promise<never>) => void)[] = [];
  const broadcast = Object.assign(new EventTarget(), {
    // Leaves out the null that the channel sends after dropping messages.
    postMessage: (message: unknown) => message !== null && posted.push(message),
    close: () => undefined,
  });
  const locks = {
    // Holding the lock at once starts the first count, which `openTab` answers below.
    request: async (_name: string, _options: object, hold: () => unknown) => hold(),
    query: () => new Promise((resolve) => counts.push(resolve)),
  };
  const channel = new BrowserTabChannel(broadcast as never, locks as never);
  onTestFinished(() => channel.close());
  const answer = async (tabs: number | Error) => {
    counts.shift()!(
      tabs instanceof Error
        ? Promise.reject(tabs)
        : { held: Array.from({ length: tabs }, () => ({ name: 'quivane-tab' })) },
    );
    // A timer lets the promise callbacks of the count finish first.
    await new Promise((resolve) => setTimeout(resolve));
  };
  await answer(1);
  return { channel, posted, answer };
}

describe('BrowserTabChannel', () => {
  it('leaves out only what was posted before the tab was found to be alone', async () => {
    const { channel, posted, answer } = await openTab();
    channel.post('a');
    channel.post('b');
    channel.post('c');
    // This count began when only 'a' was waiting, so it drops 'a' and keeps 'b' and 'c'.
    await answer(1);
    expect(posted).toEqual([]);
    await answer(2);
    expect(posted).toEqual(['b', 'c']);
    channel.post('d');
    expect(posted).toEqual(['b', 'c', 'd']);
  });

  it('posts when the tabs cannot be counted', async () => {
    const { channel, posted, answer } = await openTab();
    channel.post('a');
    await answer(new Error('Forbidden'));
    expect(posted).toEqual(['a']);
  });

  it.each([
    ['hidden', () => document.dispatchEvent(new Event('visibilitychange'))],
    ['left', () => window.dispatchEvent(new Event('pagehide'))],
  ])('does not wait for the count in a page that is %s', async (_how, go) => {
    const { channel, posted } = await openTab();
    channel.post('a');
    // No count is answered here: the event itself posts 'a' and ends the waiting, so 'b' goes out
    // directly.
    go();
    channel.post('b');
    expect(posted).toEqual(['a', 'b']);
  });
});
