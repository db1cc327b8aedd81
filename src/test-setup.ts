import 'fake-indexeddb/auto';

// jsdom lays nothing out, so it lacks what the toolkit and our components ask about the layout.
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
