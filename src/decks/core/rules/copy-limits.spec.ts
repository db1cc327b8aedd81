/*
 * Checks the copy limits on small decks that hold one card in various quantities and printings.
 * The table covers gaining a copy under the limit of the format or the card; the other tests cover
 * losing copies and moving them between zones.
 */
import { buildDeck, buildEntry } from '../testing';
import {
  areControlsDisabled,
  canGainCopy,
  canLoseCopy,
  canMoveCopies,
  getMoveFlags,
} from './copy-limits';

describe('copy limits', () => {
  const bolt = (quantity: number) => buildEntry('Bolt', quantity);

  it.each([
    ['modern', 4, undefined, false],
    ['modern', 4, 7, true],
    ['commander', 1, undefined, false],
    ['commander', 30, -1, true],
  ])(
    'in %s, with %i copies and a limit of %s, gains a copy: %s',
    (format, quantity, max_quantity, expected) => {
      expect(canGainCopy({ format }, { ...bolt(quantity), max_quantity })).toBe(expected);
    },
  );

  it('keeps the last copy of a commander in main, and of a companion in the sideboard', () => {
    const led = buildDeck({ format: 'commander', main: [bolt(1)], command: [bolt(1)] });
    const accompanied = buildDeck({ sb: [bolt(2)], command: [bolt(1)] });
    expect([canLoseCopy(led, 'main', bolt(1)), canLoseCopy(led, 'maybe', bolt(1))]).toEqual([
      false,
      true,
    ]);
    // The row has a copy to spare, as 2 > 1, yet its controls stay disabled because the card is a
    // commander and no companion.
    expect([
      canMoveCopies(led, 'main', 'maybe', bolt(1)),
      areControlsDisabled(led, 'main', bolt(2)),
    ]).toEqual([false, true]);
    // The quantity of the entry passed in is what counts, not the 2 in the deck: 1 > 1 fails, and
    // 2 > 1 holds.
    expect([1, 2].map((copies) => canLoseCopy(accompanied, 'sb', bolt(copies)))).toEqual([
      false,
      true,
    ]);
  });

  it('limits a move by all printings in the target zone, unless it has none', () => {
    const deck = buildDeck({
      main: [bolt(1), buildEntry('Bolt', 1, { id: 'reprint' })],
      sb: [bolt(9)],
    });
    // Main holds 1 + 1 copies in two printings. Two more make 4, which the limit of 4 allows;
    // three more make 5.
    expect([2, 3].map((copies) => canMoveCopies(deck, 'sb', 'main', bolt(9), copies))).toEqual([
      true,
      false,
    ]);
    expect(canMoveCopies(deck, 'sb', 'maybe', bolt(9), 9)).toBe(true);
    // To the left, 2 + 1 copies fit into main. To the right, 9 + 1 exceed the limit of the
    // sideboard.
    expect(getMoveFlags(deck, 'main', bolt(1), 'main', 'sb')).toEqual({
      canMoveLeft: true,
      canMoveRight: false,
    });
  });
});
