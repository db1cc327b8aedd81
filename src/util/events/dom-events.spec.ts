/*
 * Checks that one call stops both an event and its source, and reports true if either could be
 * stopped.
 */
import { DomEvents } from './dom-events';

it('stops an event and the one beneath it, as far as they can be stopped', () => {
  const srcEvent = new Event('click', { cancelable: true });
  expect(DomEvents.stopPropagation({ srcEvent })).toBe(true);
  expect(srcEvent).toMatchObject({ defaultPrevented: true, cancelBubble: true });
  expect(DomEvents.stopPropagation(Object.assign(new Event('tap'), { srcEvent: {} }))).toBe(true);
  // Each of these makes the call return false instead of throwing.
  expect([undefined, 'text', {}].map(DomEvents.stopPropagation)).toEqual([false, false, false]);
});
