/*
 * Runs the push worker's two handlers on a fake scope, without a real service worker, and checks
 * what reaches the windows, the notifications and openWindow().
 */
import { handleClick, handlePush } from './push-events';

const windowAt = (url: string) => ({ url, focus: vi.fn(), postMessage: vi.fn() });

/**
 * Called without windows, it stands for a closed application, so that handleClick() has to open
 * one.
 */
function scopeWith(...windows: ReturnType<typeof windowAt>[]) {
  const opened = windowAt('https://q.example/');
  const scope = {
    location: { href: 'https://q.example/offline-worker.js' },
    registration: { showNotification: vi.fn() },
    clients: { matchAll: async () => windows, openWindow: vi.fn(async () => opened) },
  };
  return { scope, opened };
}

describe('the push worker', () => {
  // close isn't among the fields passed on, so the last test expects just the title; a function
  // couldn't be posted to a window anyway.
  const click = { action: 'go', notification: { title: 'T', close: () => undefined } };

  afterEach(() => vi.useRealTimers());

  it("relays a push, and shows it with the payload's data", async () => {
    const open = windowAt('https://q.example/decks');
    const { scope } = scopeWith(open);
    const payload = { notification: { title: 'T', body: 'B' }, data: { target: '/news' } };
    await handlePush(scope, payload);
    // A push without a notification is relayed but not shown, hence the single showNotification
    // call expected below.
    await handlePush(scope, { data: { silent: 1 } });
    expect(open.postMessage).toHaveBeenNthCalledWith(1, { type: 'PUSH', data: payload });
    expect(scope.registration.showNotification.mock.calls).toEqual([
      ['T', { title: 'T', body: 'B', data: { target: '/news' } }],
    ]);
  });

  it('only focuses a window that is open', async () => {
    const open = windowAt('https://q.example/decks');
    const { scope } = scopeWith(open);
    await handleClick(scope, click);
    expect(open.focus).toHaveBeenCalledOnce();
    expect(open.postMessage).not.toHaveBeenCalled();
    expect(scope.clients.openWindow).not.toHaveBeenCalled();
  });

  it('opens a window, and stays alive until it has told it of the click', async () => {
    vi.useFakeTimers();
    const { scope, opened } = scopeWith();
    const ended = vi.fn();
    // Not awaited: the promise can't settle until the fake clock is moved.
    void handleClick(scope, click).then(ended);
    // One millisecond short of the 2000 that handleClick() waits; the later step of 1 completes
    // them.
    await vi.advanceTimersByTimeAsync(1999);
    expect(scope.clients.openWindow).toHaveBeenCalledWith('https://q.example/');
    expect(ended).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(opened.postMessage).toHaveBeenCalledExactlyOnceWith({
      type: 'NOTIFICATION_CLICK',
      data: { action: 'go', notification: { title: 'T' } },
    });
  });
});
