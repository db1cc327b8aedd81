import 'fake-indexeddb/auto';

// The limits are there to end a test that hangs, not to judge a busy machine.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

// jsdom lays nothing out, so it lacks what Ionic and our components ask about the layout.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), {
    media,
    matches: false,
    onchange: null,
    addListener: () => undefined,
    removeListener: () => undefined,
  }) as MediaQueryList;

class IdleObserver {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}

for (const name of ['ResizeObserver', 'IntersectionObserver']) {
  if (!(name in globalThis)) Object.assign(globalThis, { [name]: IdleObserver });
}
