/*
 * Checks the path of an import line from its marking to the binder entry it lands in. The first
 * tests cover how lines are marked, counted, corrected and turned into entries, with a simple
 * header test in place of the real importer. The last two pass entries to toQuantityChanges and
 * look at which refId each one gets: that of a held entry, or a new one.
 */
import { buildCard } from '#cards/core/testing';
import { buildBinder } from '#collection/core/testing';
import type { ImportLine, ImportLineParsed } from '#decks/core';
import { buildEntry } from '#decks/core/testing';
import { toQuantityChanges } from './binder-import-result';
import {
  correctLine,
  entriesOfLines,
  getLineStats,
  getLineStatus,
  markLines,
} from './import-lines';

const bear = buildCard({ name: 'Bear' });
/**
 * The fields of a line whose name was read. Their presence is what tells a misspelt card from a
 * heading when no card was found.
 */
const parsed: ImportLineParsed = {
  name: 'bear',
  quantity: 2,
  zone: null,
  details: { finish: 'nonfoil', notes: 'Gift' },
};
const isHeaderRow = (cells: string[]) => cells.includes('Name');
/**
 * Any row with a cell that is exactly Name counts as a header, so the position alone decides
 * between the two header row cases below.
 */
const tests = { isHeaderRow, isLineIgnored: ({ text }: ImportLine) => isHeaderRow(text) };

// The number is the position of the line in the list, counted from 0. Positions 9 and 10 lie on
// either side of the limit for header rows.
it.each<[string, Partial<ImportLine>, number, string]>([
  ['a card', { card: { ...bear, quantity: 2 } }, 0, 'valid'],
  ['no copies of a card', { card: { ...bear, quantity: 0 } }, 0, 'errors'],
  ['a misspelt card', { text: ['2 Baer'], parsed }, 0, 'errors'],
  ["a cell with the parser's error", { text: ['Baer'], err: new Error() }, 0, 'errors'],
  ['a heading of a text', { text: ['Sideboard'], parsed: null }, 20, 'ignored'],
  ['a header of one cell', { text: ['Name'], err: new Error() }, 0, 'ignored'],
  ['a header row', { text: ['Count', 'Name'] }, 9, 'ignored'],
  ['a header row further down', { text: ['Count', 'Name'] }, 10, 'errors'],
  ['a row of empty cells', { text: ['', ''] }, 20, 'ignored'],
])('marks %s', (_, fields, position, status) => {
  // The list is filled with the same line up to the wanted position, and only the last one is
  // checked. Position 9 makes ten lines.
  const lines = Array<ImportLine>(position + 1).fill({ number: 1, text: ['2', 'Bear'], ...fields });
  expect(markLines(lines, tests).map(getLineStatus).at(-1)).toBe(status);
});

it('leaves the wishes of a list that names owned cards too out of the binder', () => {
  const card = { ...bear, quantity: 1 };
  const owned = { number: 0, text: ['Bear'], card };
  const wish = { ...owned, isWish: true };
  const mark = (...lines: ImportLine[]) => markLines(lines, tests).map(getLineStatus);
  // A wish is ignored only beside an owned card. In a list of wishes alone it is valid.
  expect([mark(owned, wish), mark(wish)]).toEqual([['valid', 'ignored'], ['valid']]);

  const marked = markLines([owned, wish], tests);
  expect([entriesOfLines(marked).length, getLineStats(marked).total]).toEqual([1, 1]);
  // A correction outranks the ignore mark, so the wish now adds its 3 copies as well.
  const corrected = marked.map((line) => correctLine(line, { selected: bear, quantity: 3 }));
  expect(entriesOfLines(corrected).map(({ quantity }) => quantity)).toEqual([3, 3]);
});

it('finishes with a correction, and with the first reading once that is deleted', () => {
  const line = { number: 1, text: [], parsed, card: { ...bear, quantity: 2 } };
  const shock = buildCard({ name: 'Shock' });
  const once = correctLine(line, { selected: shock, quantity: 3, finish: 'nonfoil' });
  // The second correction must not take the first for the original, or deleting it would bring
  // back Shock instead of the 2 bears.
  const twice = correctLine(once, { selected: shock, quantity: 4, finish: 'foil' });
  expect(entriesOfLines([twice])).toMatchObject([
    { id: 'shock', quantity: 4, details: { finish: 'foil', notes: 'Gift' } },
  ]);
  // Delete is looked at first, so the selected card that comes with it has no effect.
  expect(correctLine(twice, { delete: true, selected: shock })).toEqual(line);
});

it('adds imported copies to an entry that says as much of them, and keeps all others apart', () => {
  const held = { finish: 'foil', language: 'en', notes: 'Gift' } as const;
  const binder = buildBinder([buildEntry('Bear', 1, { details: held })]);
  const imported = (
    [
      { finish: 'foil' },
      { finish: 'foil', language: 'en' },
      { finish: 'foil', language: 'de' },
      { finish: 'nonfoil' },
      { finish: 'nonfoil' },
    ] as const
  ).map((details) => buildEntry('Bear', 2, { details: { ...details, added: '2020-01-02' } }));
  const cards = toQuantityChanges(binder, imported).map(({ card }) => card);
  // The first two say nothing that the held entry contradicts, and its extra note doesn't matter.
  // The German copy differs in language, the last two in finish.
  expect(cards.map(({ refId }) => refId === 'ref-bear')).toEqual([true, true, false, false, false]);
  // The two equal nonfoil lines don't share an entry: one held refId and three new ones make 4.
  expect(new Set(cards.map(({ refId }) => refId)).size).toBe(4);
  expect(cards[3]?.details.added).toBe('2020-01-02T00:00:00.000Z');
});

it('adds copies to an entry that names its finish by the legacy flag, or not at all', () => {
  // The plain entry comes first and names no finish, which counts as nonfoil. The foil copy has to
  // pass it by and reach the second entry.
  const binder = buildBinder([
    buildEntry('Bear', 1, { refId: 'plain', details: undefined }),
    buildEntry('Bear', 1, { refId: 'foil', details: undefined, foil: true }),
  ]);
  const imported = (['foil', 'nonfoil'] as const).map((finish) =>
    buildEntry('Bear', 1, { details: { finish } }),
  );
  expect(toQuantityChanges(binder, imported).map(({ card }) => card.refId)).toEqual([
    'foil',
    'plain',
  ]);
});
