/*
 * Checks grouping, stacking and sorting through the public CardGrouping and CardGroupSorter
 * objects. Most grouping tests go through two helpers: `group` turns a mode into configs and
 * applies them, and `layout` reduces the result to names by title. One test feeds random tagged
 * entries to the tag modes, because the rule that no entry gets lost has to hold for every mix of
 * tags, types and zones.
 */
import * as fc from 'fast-check';
import { md5 } from '#util';
import type { CardLike } from '../records';
import { buildCard, buildFace } from '../testing/card-fixtures';
import { CardGroupSorter } from './card-group-sorter';
import { CardGrouping, type CardGroupingExtras } from './card-grouping';

/**
 * Passes no shared options, so each group shows the sort and the tests that its mode brings by
 * itself.
 */
function group(mode: string, cards: CardLike[], extras?: CardGroupingExtras) {
  return CardGrouping.groupCards(cards, CardGrouping.getGroupsBy<CardLike>(mode, {}, extras));
}

/** The names in each group that has any. */
function layout(...args: Parameters<typeof group>) {
  // Empty groups are dropped, so an expectation lists only the filled ones. The object keeps the
  // order of the groups, which lets a test check that order through Object.entries.
  const filled = group(...args).filter(({ length }) => length);
  return Object.fromEntries(
    filled.map(({ name, cards }) => [name, cards.map((card) => card.name).join(' ')]),
  );
}

/**
 * The first letter of the name serves as `oracle_id`, so b1, b2 and b3 are entries of one card,
 * which is what the "first tag" mode looks at.
 */
function tagged(name: string, ...tags: string[]) {
  return buildCard({ name, oracle_id: name[0], details: { tags } });
}

describe('CardGrouping', () => {
  it('groups by the mana value that counts', () => {
    // The faces cost 2 and 5 while the cards say 7, so the result shows that the shown face
    // outranks the card's own value.
    const card_faces = [buildFace({ cmc: 2 }), buildFace({ cmc: 5 })];
    const cards = [
      buildCard({ name: 'front', cmc: 7, card_faces }),
      buildCard({ name: 'back', cmc: 7, card_faces, details: { face: 1 } }),
      buildCard({ name: 'huge', cmc: 9 }),
      buildCard({ name: 'half', cmc: 0.5 }),
      buildCard({ name: 'land', type_line: 'Land' }),
      buildCard({ name: 'spell-land', type_line: 'Land', details: { cmc: 3 } }),
    ];
    // The 9 is capped to the 7+ group, and 0.5 ends in the 0 group, which comes after 7+. The land
    // with a value of its own appears twice, at 3 and among the lands, while the plain land has no
    // place on the curve.
    expect(Object.entries(layout('mana value', cards))).toEqual([
      ['Mana Value — 2', 'front'],
      ['Mana Value — 3', 'spell-land'],
      ['Mana Value — 5', 'back'],
      ['Mana Value — 7+', 'huge'],
      ['Mana Value — 0', 'half'],
      ['Lands', 'land spell-land'],
    ]);
  });

  // Several type lines match the words of two groups, and the excluded words decide: "Land
  // Creature" contains "creature", but the Creatures group refuses "land". The last row shows that
  // `details.types` stands in for the type line.
  it.each<[CardLike & { type_line?: string }, string]>([
    [{ type_line: 'Artifact Creature' }, 'Creatures'],
    [{ type_line: 'Land Creature' }, 'Lands'],
    [{ type_line: 'Enchantment Artifact' }, 'Enchantments'],
    [{ type_line: 'Tribal Instant' }, 'Instants'],
    [{ type_line: 'Token Creature' }, 'Tokens'],
    [{ type_line: 'Artifact — Attraction' }, 'Attractions'],
    [{ type_line: 'Dungeon' }, 'Other'],
    [{ type_line: 'Tribal' }, 'Other'],
    [{ layout: 'meld', collector_number: '15b' }, 'Backsides'],
    [{ details: { types: 'Sorcery' } }, 'Sorceries'],
  ])('puts %o only among the %s', (fixture, title) => {
    // Comparing the full list of titles fails both when the card is missing and when a second
    // group takes it too.
    expect(Object.keys(layout('type', [buildCard(fixture)]))).toEqual([title]);
  });

  it('groups by colour, rarity and spell', () => {
    // The cards give a mana cost but no `colors`, so the colour groups below depend on buildCard
    // filling those in.
    const cards = [
      buildCard({ name: 'gold', mana_cost: '{G}{W}', rarity: 'mythic', type_line: 'Instant' }),
      buildCard({ name: 'blue', mana_cost: '{U}', rarity: 'bonus', type_line: 'Sorcery' }),
      buildCard({ name: 'rock', type_line: 'Artifact' }),
      buildCard({ name: 'land', type_line: 'Land' }),
    ];
    expect(layout('color', cards)).toEqual({
      Blue: 'blue',
      Multicolor: 'gold',
      Colorless: 'rock',
      Lands: 'land',
    });
    // Entries are compared as a list here because the order matters: the rarities run downwards,
    // and the group for the rest comes last.
    expect(Object.entries(layout('rarity', cards))).toEqual([
      ['Mythic', 'gold'],
      ['Common', 'land rock'],
      ['Other', 'blue'],
    ]);
    expect(layout('type', cards, { type: { combineSpellTypes: true } })['Spells']).toBe(
      'blue gold',
    );
    // The types given in the details turn an instant and a sorcery into lands, and the names come
    // out in alphabetical order although gold is first in the list.
    expect(
      layout(
        'type: a-z',
        cards.slice(0, 2).map((card) => ({ ...card, details: { types: 'Land' } })),
      ),
    ).toEqual({ Lands: 'blue gold' });
  });

  it('groups by universal-time day', () => {
    const cards = [
      { name: 'late', released_at: '2024-06-04T23:30:00Z' },
      { name: 'next', released_at: '2024-06-05' },
      { name: 'never' },
    ];
    // Half past eleven in the evening UTC is already the next day in zones further east, so a
    // grouping by local time could put "late" elsewhere. The text "soon" gives a group that takes
    // no card, so `layout` drops it.
    expect(layout('date', cards, { date: { dates: ['2024-06-04', 'soon'] } })).toEqual({
      'Tue Jun 04 2024': 'late',
      Unknown: 'next never',
    });
    // Cutting the ISO text to "2024-06" makes every day in June equal to the given first of June.
    const transform = (date?: Date) => date?.toISOString().slice(0, 7);
    expect(
      layout('date', cards, { date: { dates: ['2024-06-01'], transform, titleFn: () => 'June' } })[
        'June'
      ],
    ).toBe('late next');
  });

  it('puts every kind of printing into exactly one product group', () => {
    // Five flags have 32 combinations, and the bits of the index run through all of them. Card 19
    // is 16 + 2 + 1: borderless, promo and in boosters.
    const cards = Array.from({ length: 32 }, (_, bits) => ({
      name: String(bits),
      booster: !!(bits & 1),
      promo: !!(bits & 2),
      variation: !!(bits & 4),
      oversized: !!(bits & 8),
      border_color: bits & 16 ? 'borderless' : 'black',
    }));
    const groups = layout('product', cards);
    // A card in two groups would appear twice and a lost one not at all, so equal sorted lists
    // prove exactly one place for each.
    expect(Object.values(groups).join(' ').split(' ').sort()).toEqual(
      cards.map(({ name }) => name).sort(),
    );
    // Card 17 is a borderless booster card and still counts as a booster card. Cards such as 3
    // (booster and promo) or 5 (booster and variation) are refused by every named group and fall
    // to the last one.
    expect(groups).toMatchObject({
      'In Boosters': '1 17',
      'In Pre-con Products': '0',
      Other: '3 5 7 19 21 23',
    });
  });

  it.each([
    ['all', { Ramp: 'a b1 b3', Removal: 'a b2 b3 c' }],
    ['first group', { Ramp: 'a b1 b3', Removal: 'b2 c' }],
    ['first tag', { Ramp: 'b1 b3', Removal: 'a b2 c' }],
  ])('places tagged entries by the mode "%s"', (mode, expected) => {
    // With "first tag", b1 claims the card b for Ramp, so b2 and b3 can't be placed by their own
    // first tag, "removal". They fall back to the first listed group they carry: Removal for b2,
    // Ramp for b3. The first tag of c has no group, so c falls back to Removal as well.
    const cards = [
      tagged('a', 'removal', 'ramp'),
      tagged('b1', ' Ramp'),
      tagged('b2', 'removal'),
      tagged('b3', 'removal', 'ramp'),
      tagged('c', 'unlisted', 'removal'),
      tagged('d', 'unlisted'),
    ];
    const tags = { tags: ['ramp', 'Removal', 'other'], mode };
    expect(layout('tags', cards, { tags })).toEqual({ ...expected, 'Un-tagged Creatures': 'd' });
  });

  it('loses no entry by tags when "other" is given', async () => {
    // Every plain object inherits a "constructor" key, so this tag would expose a lookup that used
    // an object where a Map is needed.
    const names = ['ramp', 'draw', 'constructor', 'other'];
    const entry = fc.record({
      oracle_id: fc.constantFrom('x', 'y', undefined),
      zone: fc.constantFrom('main', 'sb'),
      details: fc.record({
        tags: fc.shuffledSubarray([...names, 'unlisted']),
        types: fc.constantFrom('Land', 'Creature', 'Tribal', 'Card Creature', ''),
      }),
    });
    const modes = fc.constantFrom('all', 'first group', 'first tag');
    // A minimum of four out of four names keeps them all, so "other" is always present and only
    // the order of the groups varies.
    await fc.assert(
      fc.property(
        fc.array(entry),
        fc.shuffledSubarray(names, { minLength: 4 }),
        modes,
        (entries, tags, mode) => {
          // Random entries can be equal in every field, so the index gives each an id to be
          // counted by.
          const cards = entries.map((card, index) => ({ ...card, id: String(index) }));
          const shown = group('tags', cards, { tags: { tags, mode } }).flatMap(
            (each) => each.cards,
          );
          // The mode "all" may show an entry in several groups, so distinct ids are counted; the
          // other modes must also show each entry only once.
          expect(new Set(shown.map(({ id }) => id)).size).toBe(cards.length);
          if (mode !== 'all') expect(shown).toHaveLength(cards.length);
        },
      ),
    );
  });

  it('describes a group, and copies each card once for all groups', () => {
    const cards = [
      buildCard({ id: 'a', zone: 'main', quantity: 3, details: { cmc: 4 } }),
      buildCard({ id: 'b', zone: 'main' }),
      buildCard({ id: 'c', zone: 'sb' }),
    ];
    const [main, all] = CardGrouping.groupCards(cards, [{ zone: 'main', title: 'Main' }, {}]);
    // The digest covers the ids in the order shown, and the quantity is 3 + 1 copies in two
    // entries.
    expect(main).toMatchObject({ id: `main_Main_${md5('a,b')}`, length: 2, quantity: 4 });
    expect(all?.name).toBe('Unknown');
    // Identity is checked, not equality: both groups must hold the very same copy. The next check
    // shows that the override of 4 reaches the copy and leaves the source card at 0.
    expect(all?.cards[0]).toBe(main?.cards[0]);
    expect([all?.cards[0]?.cmc, cards[0]?.cmc]).toEqual([4, 0]);
  });

  it('lays copies out in stacks', () => {
    const cards = [
      { oracle_id: 'a', quantity: 3 },
      { oracle_id: 'b', quantity: 0 },
      { oracle_id: 'c', quantity: 1 },
    ];
    const piles = (options: object) =>
      CardGrouping.getStacks(cards, options).map(
        ({ id, cards }) => `${id}:${cards.map((card) => card.oracle_id + card.index).join('')}`,
      );
    // A stack of two is filled across cards, so c0 joins a2. In "distinct" mode b gets no empty
    // stack for its 0 copies, until `minQuantity` raises it to one.
    expect(piles({ stackSize: 2 })).toEqual(['0:a0a1', '1:a2c0']);
    expect(piles({ mode: 'distinct' })).toEqual(['0:a0a1a2', '1:c0']);
    expect(piles({ mode: 'distinct', minQuantity: 1 })).toEqual(['0:a0a1a2', '1:b0', '2:c0']);
    // The tilt is random, so many copies are drawn and each is checked against the permitted
    // values.
    for (const { tilt } of CardGrouping.getStacks([{ quantity: 50 }])[0]?.cards ?? []) {
      expect([-3, -2, 2, 3]).toContain(tilt);
    }
  });
});

describe('CardGroupSorter', () => {
  const names = (cards: CardLike[]) => cards.map(({ name }) => name).join(' ');

  it('sorts by type', () => {
    const order = [
      'Creature',
      'Artifact Creature',
      'Instant',
      'Sorcery',
      'Enchantment',
      'Planeswalker',
      'Battle',
      'Artifact',
      'Land',
    ];
    // Reversed, so that a sort that does nothing can't pass.
    const cards = order.map((name) => buildCard({ name, type_line: name })).reverse();
    expect(names(CardGroupSorter.sortType(cards))).toBe(order.join(' '));
  });

  it('sorts changes by size or sign', () => {
    const cards = [
      { name: 'a', quantity: -3, cmc: 1 },
      { name: 'b', quantity: 0, cmc: 2 },
      { name: 'c', quantity: 2, cmc: 2 },
    ];
    // By size, 3, 2 and 0 give a, c, b. By sign, 2 and 0 both precede -3 and are ordered by name,
    // as are the equal mana values in the last check.
    expect(names(CardGroupSorter.sortQuantityAlpha(cards))).toBe('c b a');
    expect(names(CardGroupSorter.sortAbsQuantityAlpha(cards))).toBe('a c b');
    expect(names(CardGroupSorter.sortSignQuantityAlpha(cards))).toBe('b c a');
    expect(names(CardGroupSorter.sortCMCAlpha(cards, { cmc: 'desc' }))).toBe('b c a');
  });
});
