/*
 * Plays presses, pauses and parent answers against a gatherer under fake timers, then compares the
 * changes it sent and the quantity it shows. Each case starts from a quantity of 2. The sender
 * merely records changes, so the parent's quantity moves only when a case says so with a list
 * step.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { QuantityGatherer } from './quantity-gatherer';

const PAUSE = 'pause';

/** A number is a press, "pause" lets the wait pass, and a list is an answer of the parent. */
type Step = number | typeof PAUSE | [number];

describe('QuantityGatherer', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // The columns are title, options, steps, changes sent and quantity shown. In "takes that answer
  // afterwards", 2 grows to 4 and the pause sends 2; as the parent has meanwhile said 7, that is
  // shown instead of 4.
  it.each<[string, { max?: number; wait?: number; eager?: boolean }, Step[], number[], number]>([
    ['sends the net change of a burst', {}, [1, 1, -1, PAUSE], [1], 3],
    ['sends nothing for presses that cancel out', {}, [1, -1, PAUSE], [], 2],
    ['counts a press once while the host is slow', {}, [1, PAUSE, 1, PAUSE], [1, 1], 4],
    ['sends what it has gathered before the last copy goes', {}, [-1, -1], [-1, -1], 1],
    ['sends nothing twice after that', {}, [-1, -1, [0], PAUSE], [-1, -1], 0],
    ['holds an answer back while it gathers', {}, [1, [7], 1], [], 4],
    ['takes that answer afterwards', {}, [1, [7], 1, PAUSE], [2], 7],
    ['leaves the showing to the host without a wait', { wait: 0 }, [1, 1], [1, 1], 2],
    ['keeps within its limits', { wait: 0, eager: true, max: 4 }, [5, 5, -5, -5], [2, -4], 0],
    ['adds nothing at a maximum of 0', { max: 0 }, [1, PAUSE], [], 2],
  ])('%s', (_name, { max = -1, wait = 300, eager = false }, steps, changes, shown) => {
    const quantity = signal(2);
    const sent: number[] = [];
    const gatherer = TestBed.runInInjectionContext(
      () =>
        new QuantityGatherer({
          quantity,
          min: () => 0,
          max: () => max,
          wait: () => wait,
          eager: () => eager,
          send: (change) => sent.push(change),
        }),
    );
    for (const step of steps) {
      // Time passes before the step: 120 ms is shorter than the default wait of 300, so presses in
      // a row stay one burst, while a pause lets the timer run out.
      vi.advanceTimersByTime(step === PAUSE ? 300 : 120);
      if (typeof step === 'number') gatherer.step(step);
      else if (step !== PAUSE) quantity.set(step[0]);
    }
    expect([sent, gatherer.shown()]).toEqual([changes, shown]);
  });
});
