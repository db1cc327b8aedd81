/*
 * Checks that the diffs of decks and binders and their replay agree with each other and with the
 * quick difference tests. Generators build random records, and the property tests diff two of
 * them, replay that diff from one side and diff the result against the other, where an empty diff
 * means success. Near-identical pairs then hold the quick tests to the same verdict as the full
 * diffs. The remaining cases fix by example the shape of a diff, the order and range of a replay,
 * and how entries are found.
 */
import * as fc from 'fast-check';
import { indexify } from '#cards/core/pure';
import { Diffs } from '#util';
import type { Deck, DeckCard } from '../records';
import { buildDeck, buildEntry } from '../testing';
import { BinderPatch } from './binder-patch';
import type { PatchableBinder } from './card-list-diffs';
import { CardPatch } from './card-patch';
import { areBindersDifferent, areDecksDifferent, changedDeckSettings } from './compared-content';
import { type DeckDiffField, DeckPatch } from './deck-patch';

/**
 * Named in full because a replay by default leaves out `format`, `inventoryEnabled` and
 * `featuredCard`, and the round trip would then end in a diff that is not empty.
 */
const ALL_FIELDS: DeckDiffField[] = [
  'name',
  'description',
  'format',
  'notes',
  'rating',
  'tier',
  'tags',
  'inventoryEnabled',
  'featuredCard',
];
/**
 * The fixed seed gives the same cases on each run, so a failure can be repeated.
 */
const RUNS = { numRuns: 400, seed: 7 };

const text = fc.oneof(
  fc.string({ unit: 'grapheme', maxLength: 90, size: 'max' }),
  fc.lorem({ maxCount: 30 }),
);
/**
 * `a1` and `a2` are printings of one card, so two decks can differ in the printing of the icon
 * alone, which `changedDeckSettings` reports.
 */
const icon = fc.constantFrom(
  null,
  { id: 'a1', oracle_id: 'a' },
  { id: 'a2', oracle_id: 'a' },
  { id: 'b1', oracle_id: 'b' },
);
const tags = fc.shuffledSubarray(['burn', 'budget', 'cube']);
/**
 * Each detail may be missing, and 0 and `false` occur as values, so a replay must not mistake them
 * for missing ones. Blank notes and empty tag lists are not generated.
 */
const details = fc.record(
  {
    finish: fc.constantFrom('foil', 'nonfoil'),
    face: fc.nat(1),
    foil: fc.boolean(),
    notes: text.filter((notes) => !!notes.trim()),
    priceAcquired: fc.constantFrom(0, 1.5, 10, 100),
    tags: tags.filter(({ length }) => length > 0),
  },
  { requiredKeys: [] },
);
// Few printings and references, so that two lists often have versions of one entry.
const zone: fc.Arbitrary<DeckCard[]> = fc.uniqueArray(
  fc
    .record(
      {
        id: fc.constantFrom('a1', 'a2', 'b1'),
        refId: fc.constantFrom('r1', 'r2', 'r3', 'r4'),
        quantity: fc.integer({ min: 1, max: 4 }),
        details,
      },
      { requiredKeys: ['id', 'refId', 'quantity'] },
    )
    .map((entry) => ({ ...entry, oracle_id: entry.id.charAt(0) })),
  { selector: ({ refId }) => refId },
);
const common = {
  name: text,
  description: text,
  tags,
  featuredCard: icon,
  inventoryEnabled: fc.boolean(),
};
const decks: fc.Arbitrary<Deck> = fc
  .record(
    {
      ...common,
      main: zone,
      sb: zone,
      command: zone,
      maybe: zone,
      format: fc.constantFrom('modern', 'commander'),
      notes: text,
      details: fc.record({ tier: fc.nat(5), rating: fc.nat(10) }, { requiredKeys: [] }),
    },
    { requiredKeys: [] },
  )
  .map((fields) => buildDeck({ name: undefined, ...fields }));
const binders: fc.Arbitrary<PatchableBinder> = fc.record(
  { ...common, type: fc.constantFrom('haves', 'wants'), cards: zone.map(indexify) },
  { requiredKeys: [] },
);

/** A record and a copy with one field from another: the smallest differences are the easiest to miss. */
function nearPairs<T extends object>(records: fc.Arbitrary<T>): fc.Arbitrary<[T, T]> {
  // With three fields and a pick of 7, 7 % 3 is 1, so the second field is copied over. Without
  // fields, `|| 1` avoids a remainder by 0, and the pair is equal.
  return fc.tuple(records, records, fc.nat()).map(([one, other, pick]) => {
    const fields = Object.entries(other);
    return [one, { ...one, ...Object.fromEntries(fields.splice(pick % (fields.length || 1), 1)) }];
  });
}

/**
 * The diff turns `older` into `newer`, so `deck` has to be `older` going forward and `newer` in
 * reverse.
 */
const replay = (deck: Deck, newer: Deck, older: Deck, reverse: boolean) =>
  DeckPatch.patch(deck, [{ diff: DeckPatch.diff(newer, older) }], 0, 1, {
    reverse,
    patchDetails: ALL_FIELDS,
  });

describe('DeckPatch', { timeout: 60_000 }, () => {
  const shock = buildEntry('Shock', 2, { details: { finish: 'nonfoil', notes: 'Signed' } });
  const at = { id: 'shock', oracle_id: 'oracle-shock', refId: 'ref-shock' };
  const mainDiff = (a: DeckCard[], b: DeckCard[]) =>
    DeckPatch.diffZone({ main: a }, { main: b }, 'main');

  it('turns any deck into any other, and back', async () => {
    await fc.assert(
      fc.property(decks, decks, (a, b) => {
        // Compared by diff rather than by `toEqual`, because a replay may leave an empty text
        // where the other deck has no value, and the diff takes the two as equal.
        expect(DeckPatch.diff(replay(b, a, b, false), a)).toEqual({});
        expect(DeckPatch.diff(replay(a, a, b, true), b)).toEqual({});
      }),
      RUNS,
    );
  });

  it('holds a change exactly when the quick test says so', async () => {
    // The settings are added on the diff's side because `areDecksDifferent` counts them too,
    // though the diff does not hold them.
    await fc.assert(
      fc.property(
        nearPairs(decks),
        ([a, b]) =>
          areDecksDifferent(a, b) ===
          (Diffs.isDifferent(DeckPatch.diff(a, b)) || changedDeckSettings(a, b).length > 0),
      ),
      RUNS,
    );
  });

  it('sees no change in tokens, the order of entries or details, or how a date is held', () => {
    const added = new Date(0);
    const opt = buildEntry('Opt');
    const a = buildDeck({ main: [{ ...shock, details: { added, face: 0 } }, opt], tokens: [opt] });
    const b = buildDeck({
      main: [
        { ...opt, details: {} },
        { ...shock, details: { face: 0, added: added.toISOString() } },
      ],
      details: { rating: 0 },
    });
    expect(DeckPatch.diff(a, b)).toEqual({});
  });

  it('describes added, removed and changed entries', () => {
    const built = { finish: [[1, '"nonfoil"']], notes: [[1, '"Signed"']] };
    // `foil` on the entry itself does not show up: `diffEntries` passes on only the ids, the
    // quantity and the diffs of the included fields.
    expect(mainDiff([{ ...shock, foil: true }], [])).toEqual([
      { ...at, quantity: 2, details: built },
    ]);
    // The details of a removed entry are written as insertions, just like those of an added one.
    // Only the sign of the quantity tells them apart.
    expect(mainDiff([], [shock])).toEqual([{ ...at, quantity: -2, details: built }]);
    expect(mainDiff([{ ...shock, quantity: 3 }], [shock])).toEqual([
      { ...at, quantity: 1, details: {} },
    ]);
    expect(
      mainDiff([{ ...shock, details: { ...shock.details, finish: 'foil' } }], [shock]),
    ).toEqual([
      {
        ...at,
        quantity: 0,
        details: {
          finish: [
            [0, '"'],
            [-1, 'non'],
            [0, 'foil"'],
          ],
        },
      },
    ]);
    // The printing is part of the entry key, so a reprint is one entry gone and another come, even
    // under the same `refId`.
    expect(mainDiff([{ ...shock, id: 'reprint' }], [shock])).toMatchObject([
      { id: 'reprint', quantity: 2 },
      { id: 'shock', quantity: -2 },
    ]);
  });

  it.each([
    [3, 1, [4]],
    [1, 2, [-2]],
    [2, 2, []],
  ])('cancels %i equal entries against %i pair by pair', (inA, inB, quantities) => {
    // Each copy has quantity 2. Three against one leaves two unmatched, which merge under their
    // shared key into 4; one against two leaves -2.
    const copies = (length: number) => Array.from({ length }, () => ({ ...shock }));
    expect(
      CardPatch.diffCardArray(copies(inA), copies(inB)).map(({ quantity }) => quantity),
    ).toEqual(quantities);
  });

  it('goes back over a change to 0 or to the empty text', () => {
    const older = buildDeck({ notes: 'Keep it', details: { tier: 3 } });
    const newer = buildDeck({ notes: '', details: { tier: 0 } });
    expect(replay(newer, newer, older, true)).toEqual(older);
  });

  it('takes back the selected changes, newest first, in the chosen zones', () => {
    const versions = [4, 3, 2, 1].map((count) =>
      buildDeck({
        name: `v${count}`,
        main: [buildEntry('Opt', count)],
        sb: [buildEntry('Opt', count)],
      }),
    );
    // Newest first, as `History` requires: step 0 leads from v3 to v4.
    const history = [0, 1, 2].map((step) => ({
      diff: DeckPatch.diff(versions[step], versions[step + 1]),
    }));
    // Position -1 is clamped to 0, so the two newest steps are taken back, from v4 to v2.
    // Unclamped, `slice(-1, 2)` of three steps would be empty.
    expect(DeckPatch.patch(versions[0]!, history, -1, 2, { reverse: true })).toEqual(versions[2]);
    expect(DeckPatch.patch(versions[3]!, history, 0, 3)).toEqual(versions[0]);
    // Without `patchDetails`, quantities are replayed by card. The name and the main zone stay at
    // v4.
    expect(
      DeckPatch.patchZones(versions[0]!, history, 0, 3, { reverse: true, zones: ['sb'] }),
    ).toEqual({ ...versions[0], sb: versions[3]!.sb });
  });

  it('finds an entry without a reference by its printing only', () => {
    const { refId, ...older } = shock;
    const reprint = buildEntry('Shock', 1, { id: 'reprint' });
    // No reference matches, so the search falls back to the id and passes over the reprint in
    // front: 2 + 1 is 3.
    expect(DeckPatch.patchEntry([reprint, shock], older, {}, 1)).toEqual([
      reprint,
      { ...shock, quantity: 3 },
    ]);
    expect(DeckPatch.patchEntry([reprint], older, {}, 1)).toHaveLength(2);
  });

  it('can keep an entry at 0 with its details, and fill it again', () => {
    const [removal] = mainDiff([], [shock]);
    // The details in the diff describe the vanishing entry, so they are not applied to it when it
    // reaches 0.
    const emptied = DeckPatch.patchEntry([shock], at, removal!, -2, { keepZeroQuantity: true });
    expect(emptied).toEqual([{ ...shock, quantity: 0 }]);
    // Reversing -2 from 0 gives 2. An entry at 0 is rebuilt from its coordinate and the diff's
    // details, which are patched forward even in reverse because they are insertions.
    expect(DeckPatch.patchEntry(emptied, at, removal!, -2, { reverse: true })).toEqual([shock]);
  });

  it('refuses a coordinate without a printing', () => {
    expect(() => DeckPatch.patchEntry([], { oracle_id: 'x' }, {}, 1)).toThrow(
      'Invalid coordinate supplied:{"oracle_id":"x"}',
    );
  });
});

describe('BinderPatch', { timeout: 60_000 }, () => {
  const patchDetails = [
    'name',
    'description',
    'tags',
    'type',
    'inventoryEnabled',
    'featuredCard',
  ] as const;

  it('turns any binder into any other, and back, without touching its input', async () => {
    await fc.assert(
      fc.property(binders, binders, (a, b) => {
        // Taken before the first replay, so that a write to nested data shared with the input
        // shows up at the end.
        const before = JSON.stringify([a, b]);
        const history = [{ diff: BinderPatch.diff(a, b) }];
        expect(BinderPatch.diff(BinderPatch.patch(b, history, 0, 1, { patchDetails }), a)).toEqual(
          {},
        );
        expect(
          BinderPatch.diff(BinderPatch.patch(a, history, 0, 1, { patchDetails, reverse: true }), b),
        ).toEqual({});
        expect(JSON.stringify([a, b])).toBe(before);
      }),
      RUNS,
    );
  });

  it('holds a change exactly when the quick test says so', async () => {
    // No settings are added here, unlike for decks: the quick test compares the icon of a binder
    // by `id`, so another printing has to be in the diff.
    await fc.assert(
      fc.property(
        nearPairs(binders),
        ([a, b]) => areBindersDifferent(a, b) === Diffs.isDifferent(BinderPatch.diff(a, b)),
      ),
      RUNS,
    );
  });

  it('writes a missing icon as a bare record, and takes a missing inventory flag as set', () => {
    const featuredCard = { id: 'p', oracle_id: 'x' };
    // The record with quantity 0 matches neither direction in `replayIcon`, so going back finds no
    // icon and yields `null`.
    expect(BinderPatch.diff({ featuredCard }, { inventoryEnabled: true })).toEqual({
      featuredCard: [{ ...featuredCard, quantity: 1 }, { quantity: 0 }],
    });
  });

  it('changes an older entry without a reference in its place, and counts the cards', () => {
    const history = [{ diff: { cards: [{ id: 'p', oracle_id: 'x', quantity: -2, details: {} }] } }];
    // Taking back -2 turns 1 into 3. `toStrictEqual` also rejects keys that hold `undefined`, so
    // the entry must not gain a `refId` or `details`.
    expect(
      BinderPatch.patch({ cards: { x: { p: [{ quantity: 1 }] } } }, history, 0, 1, {
        reverse: true,
      }),
    ).toStrictEqual({
      cards: { x: { p: [{ quantity: 3 }] } },
      totalCards: 3,
    });
  });

  it('takes any text as the id of a card', () => {
    // On a plain object, `__proto__` as a key reaches the prototype instead of an own member. The
    // card must be counted, and its id must not appear on unrelated objects.
    const cards = [{ id: 'polluted', oracle_id: '__proto__', refId: 'r', quantity: 1 }];
    expect(BinderPatch.patch<PatchableBinder>({}, [{ diff: { cards } }], 0, 1).totalCards).toBe(1);
    expect({}).not.toHaveProperty('polluted');
  });
});
