import 'fake-indexeddb/auto';

/** Gives the objects in a clone this context's prototypes in place of their namesakes. */
function adopt(value: unknown, seen: Set<object>): void {
  if (typeof value !== 'object' || value === null || seen.has(value)) return;
  seen.add(value);
  const ownClass = Reflect.get(globalThis, Object.getPrototypeOf(value).constructor.name);
  if (ownClass) Object.setPrototypeOf(value, ownClass.prototype);
  if (ArrayBuffer.isView(value)) return;
  const children = value instanceof Map || value instanceof Set ? value : Object.values(value);
  for (const child of children) adopt(child, seen);
}

// A test file runs in a VM context, but Node's `structuredClone` builds its result outside, from
// another `Object` and `Array`. Unlike in a browser, a clone would then not be a plain record.
const cloneOutside = structuredClone;
globalThis.structuredClone = (value, options) => {
  const clone = cloneOutside(value, options);
  adopt(clone, new Set());
  return clone;
};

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
