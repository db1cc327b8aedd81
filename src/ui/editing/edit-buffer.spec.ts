/*
 * Runs the buffer against a signal that plays the store and a list that records each write, under
 * fake timers. A property test mixes typing, pauses and store changes at random; the others cover
 * early writes, dropping and a change of item.
 */
import {
  createEnvironmentInjector,
  EnvironmentInjector,
  runInInjectionContext,
  signal,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { EditBuffer } from './edit-buffer';

function open() {
  const stored = signal({ id: 'a', name: '', version: 0 });
  const writes: object[] = [];
  // Gives the buffer a DestroyRef of its own, so that destroying `page` acts like closing the
  // page.
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const write = (fields: { id: string }) => {
    writes.push(fields);
    // Updates the signal synchronously, as `stored` demands, and leaves an item with another id
    // alone.
    stored.update((item) => (item.id === fields.id ? { ...item, ...fields } : item));
  };
  const buffer = runInInjectionContext(page, () => new EditBuffer({ stored, write, delay: 500 }));
  return { stored, writes, buffer, page };
}

describe('EditBuffer', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('stores the typed text and keeps the changes of the store, however they interleave', async () => {
    // A string is typed, a number lets up to 700 ms pass, which may or may not exceed the delay of
    // 500, and null is a change made by the store.
    const steps = fc.array(fc.oneof(fc.string({ maxLength: 1 }), fc.nat(700), fc.constant(null)));
    await fc.assert(
      fc.property(steps, (course) => {
        const { stored, buffer, page } = open();
        const expected = { id: 'a', name: '', version: 0 };
        for (const step of course) {
          if (step === null) stored.update((item) => ({ ...item, version: ++expected.version }));
          else if (typeof step === 'number') vi.advanceTimersByTime(step);
          else {
            buffer.set({ name: buffer.value()!.name + step });
            expected.name += step;
          }
        }
        // Destroying flushes text whose pause hasn't ended yet, so the comparison has to come
        // afterwards.
        page.destroy();
        expect(stored()).toEqual(expected);
      }),
    );
  });

  it.each([
    new Event('pagehide'),
    new Event('focusout'),
    new Event('pointerdown'),
    new KeyboardEvent('keydown', { key: 's', metaKey: true }),
  ])('writes at once at $type, and nothing that was dropped', (event) => {
    const { buffer, writes } = open();
    buffer.set({ name: 'kept' });
    // Without Ctrl or Cmd the same key is mere typing and writes nothing.
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 's' }));
    expect(writes).toEqual([]);
    window.dispatchEvent(event);
    expect(writes).toEqual([{ id: 'a', name: 'kept' }]);
    buffer.set({ name: 'dropped' });
    buffer.drop();
    vi.runAllTimers();
    expect(writes).toHaveLength(1);
  });

  it('never carries a text over to another item', () => {
    const { buffer, stored, writes } = open();
    buffer.set({ name: 'first' });
    stored.set({ id: 'b', name: 'second', version: 0 });
    expect(buffer.value()?.name).toBe('second');
    // The text for item a is still unwritten here. This edit finds another id and flushes it
    // first, under its own id.
    buffer.set({ version: 1 });
    buffer.flush();
    expect(writes).toEqual([
      { id: 'a', name: 'first' },
      { id: 'b', version: 1 },
    ]);
  });
});
