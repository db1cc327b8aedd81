/*
 * Checks the counting of `Metagame` on small events built in memory, once with a worked example
 * and once with random decks against a plain count. The catalogue given to it knows no card, so
 * the figures must come from the lists alone.
 */
import * as fc from 'fast-check';
import { Arrays } from '#util';
import { Metagame } from './metagame';
import type { Finish, PlayedEvent } from './played-event';

type Copies = [card: string, quantity: number];

/**
 * Each deck becomes an event of its own, with its position as id.
 */
function metagameOf(decks: { format: string; archetype: string; main: Copies[] }[]): Metagame {
  const events = decks.map(({ format, archetype, main }, at): PlayedEvent => {
    const entries = main.map(([id, quantity]) => ({ id, oracle_id: id, quantity }));
    const deck = { id: `${at}`, main: entries } as Finish['deck'];
    // Archetypes are grouped by id alone, so the format is part of it; otherwise `x` in modern and
    // `x` in pauper would be counted as one.
    const finishes = [{ archetype: { id: format + archetype, name: archetype }, deck }];
    return { id: `${at}`, name: '', date: '', format, finishes };
  });
  return new Metagame(events, { byId: () => undefined });
}

describe('Metagame', () => {
  it('takes the mean among the decks that play a card, and marks only made-up figures', () => {
    const lists: Copies[][] = [[['a', 4]], [['a', 4]], [['a', 3]], [['b', 3]]];
    const metagame = metagameOf(lists.map((main) => ({ format: 'modern', archetype: 'x', main })));
    const { quads } = metagame.topCards('Modern').main;
    // Three of four decks play `a`, and (4 + 4 + 3) / 3 rounds to 4. `b` has a mean of 3 and stays
    // out. No `sample` key may appear, as no event is marked.
    expect(quads).toEqual([{ oracle_id: 'a', percent: 75, quantity: 11 / 3 }]);
  });

  it('agrees with a plain count for any events', async () => {
    const copies = fc.tuple(fc.constantFrom(...'abcde'), fc.integer({ min: 1, max: 4 }));
    const deck = fc.record({
      format: fc.constantFrom('modern', 'pauper'),
      archetype: fc.constantFrom(...'xyz'),
      main: fc.array(copies),
    });
    await fc.assert(
      fc.property(fc.array(deck), (decks) => {
        const metagame = metagameOf(decks);
        const modern = decks.filter(({ format }) => format === 'modern');
        const shares = Arrays.sum(metagame.archetypes('modern', {}), 'percentage');
        expect(shares).toBeCloseTo(modern.length ? 100 : 0);

        const { top } = metagame.topCards('modern').main;
        for (const card of 'abcde') {
          // A random deck can list a card twice, so `a` 2 and `a` 3 must count as one deck with 5
          // copies.
          const counts = modern
            .map(({ main }) => Arrays.sum(main.map(([id, n]) => (id === card ? n : 0))))
            .filter(Boolean);
          const { percent = 0, quantity = 0 } = top.find((one) => one.oracle_id === card) ?? {};
          expect(quantity * counts.length).toBeCloseTo(Arrays.sum(counts));
          // The tolerance leaves room for a percentage rounded to one decimal, which is off by at
          // most 0.05.
          expect(Math.abs(percent - (100 * counts.length) / (modern.length || 1))).toBeLessThan(
            0.051,
          );
        }
      }),
    );
  });
});
