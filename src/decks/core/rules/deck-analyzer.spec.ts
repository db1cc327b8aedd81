/*
 * Runs the deck rules through one `DeckAnalyzer` on small decks, and tests `hyperGeometric` on its
 * own. The blocks lead from formats and limits through entries, names and the command zone to
 * violations, prices and odds. The tests share the entries built at the top, so a test that needs
 * a variant spreads one into a new object instead of changing it.
 */
import { isSamePrinting } from '#cards/core/pure';
import { buildCard, type CardFixture } from '#cards/core/testing';
import { NIL_UUID } from '#util';
import { buildDeck, buildEntry, buildPopulatedEntry } from '../testing';
import { DeckAnalyzer } from './deck-analyzer';
import { hyperGeometric } from './hyper-geometric';

const rules = new DeckAnalyzer();
/**
 * Gives a populated entry, since many of the rules read the card's types, costs or text.
 */
const entry = (fixture: CardFixture, quantity = 1) =>
  buildPopulatedEntry(buildCard(fixture), quantity);

/**
 * Legend is green, Friend white and Shock red, so the colours of a deck tell which of its entries
 * were counted.
 */
const legend = entry({ name: 'Legend', type_line: 'Legendary Creature — Elf', mana_cost: '{G}' });
const companion = entry({
  name: 'Friend',
  type_line: 'Legendary Creature — Cat',
  mana_cost: '{W}',
});
const walker = entry({ name: 'Walker', type_line: 'Legendary Planeswalker — Ada' });
/**
 * Three copies leave room for exactly one more under the usual limit of 4.
 */
const shock = entry({ name: 'Shock', type_line: 'Instant', mana_cost: '{R}' }, 3);
const token = entry({ name: 'Goblin', type_line: 'Token Creature — Goblin' });

describe('formats and limits', () => {
  it('lists each format once, in order', () => {
    const names = rules.FORMATS_LIST.map(({ name }) => name);
    expect(names).toHaveLength(27);
    // These are the indexes 17 to 21. A format inserted before them shifts this window, besides
    // changing the length.
    expect(names.slice(17, 22)).toEqual([
      'Tiny leaders',
      'Pauper commander',
      'Other commander',
      'Jumpstart',
      'Penny dreadful',
    ]);
  });

  // The columns must keep the order in which the test collects its results. The first row shows
  // that outer spaces and capitals don't matter. A deck without a format is limited to 4 copies,
  // while one with an unknown format has no limit, which is -1.
  it.each([
    // Commander, singleton, constructed; cards in the main deck; copies.
    [' Commander ', true, true, true, 100, 1],
    ['brawl', true, true, true, 60, 1],
    ['standard brawl', true, true, true, 100, 1],
    ['tiny leaders', true, true, true, 50, 1],
    ['other commander', true, true, true, 100, -1],
    ['gladiator', false, true, false, 60, 1],
    ['pauper', false, false, true, 60, 4],
    ['draft', false, false, false, 40, 4],
    ['sealed', false, false, false, 60, 4],
    ['unknown', false, false, false, 60, -1],
    [undefined, false, false, false, 60, 4],
  ])('knows %j', (format, ...expected) => {
    const deck = { format };
    expect([
      rules.isCommanderDeck(deck),
      rules.isSingletonDeck(deck),
      rules.isConstructedDeck(deck),
      rules.getZoneMinimum(deck, 'main'),
      rules.getMaxQuantity(deck),
    ]).toEqual(expected);
  });

  it('lets a card’s own limit outrank every format that has one', () => {
    const limits = ['commander', 'modern', 'other'].map((format) =>
      rules.getMaxQuantity({ format }, { max_quantity: 7 }),
    );
    // The card's 7 replaces the 1 of commander and the 4 of modern, but not the -1 of a format
    // without a limit.
    expect(limits).toEqual([7, 7, -1]);
  });

  it('moves a copy only where there is one, and room for it', () => {
    // The sideboard's two entries of the same card must be added up: 3 + 1 = 4 copies make it
    // full. Main has 3, and so takes one more.
    const maps = {
      main: rules.getZoneMap([shock]),
      sb: rules.getZoneMap([shock, { ...shock, quantity: 1 }]),
    };
    expect(rules.canMoveCardZone(maps, shock, 'main', 'sb')).toBe(false);
    expect(rules.canMoveCardZone(maps, shock, 'main', 'sb', { maxQuantity: -1 })).toBe(true);
    expect(rules.canMoveCardZone(maps, shock, 'sb', 'main')).toBe(true);
    // There is no map for this source, which has to count as having no copy to move.
    expect(rules.canMoveCardZone(maps, shock, 'maybe', 'main')).toBe(false);
  });
});

describe('entries', () => {
  const land = entry({ name: 'Forest', type_line: 'Basic Land — Forest' }, 10);
  // Main holds 3 + 10 + 1 + 1 = 15 copies, one of them the token.
  const deck = buildDeck({
    main: [shock, land, token, entry({ name: 'Giant', mana_cost: '{4}' })],
    sb: [legend],
    featuredCard: walker,
  });

  it('flattens what has a printing and copies, and the icon when asked', () => {
    // A quantity of 0 and a missing id each rule an entry out, so Shock alone remains of main. The
    // icon is listed in spite of its 0, because it is added after the filtering.
    const odd = { ...deck, main: [shock, { ...land, quantity: 0 }, { ...land, id: '' }] };
    expect(
      rules
        .getCombinedZones(odd, { includeFeaturedCard: true })
        .map(({ id, zone, quantity }) => [id, zone, quantity]),
    ).toEqual([
      ['shock', 'main', 3],
      ['legend', 'sb', 1],
      ['walker', 'featuredCard', 0],
    ]);
    // Neither the capital in 'Subtypes' nor the lower case of 'elf' may prevent the match.
    expect(rules.getCombinedZonesOfType(deck, 'Subtypes', 'elf')).toMatchObject([{ id: 'legend' }]);
  });

  it('counts zones, and averages the spells', () => {
    // Main comes to 14 without the token. The label further down is made from the whole deck, and
    // says 15.
    expect(rules.getZoneCountDeck(rules.getNonToken(deck), { total: true })).toEqual({
      main: 14,
      sb: 1,
      command: 0,
      maybe: 0,
      total: 15,
    });
    expect(rules.getZoneCountLabel(deck, { labels: true })).toBe('15 Main / 1 Sideboard');
    const commander = { ...deck, format: 'commander' };
    // The given count takes the place of the deck's own, and 1 gets the singular.
    expect([99, 1].map((main) => rules.getZoneCountLabel(commander, { counts: { main } }))).toEqual(
      ['99 cards', '1 card'],
    );
    // Three copies of cost 1 and one of cost 4 give 7 / 4 = 1.75. The land and the token are left
    // out, and so is the sideboard, which would lower the result to 8 / 5.
    expect(rules.getAverageCMC(deck)).toBe(1.75);
  });

  it('finds an entry by its reference, and a mere card in any printing', () => {
    expect(rules.getZoneKey(deck, { oracle_id: legend.oracle_id })).toBe('sb');
    // A `refId` outranks the card: the sideboard has this very card, but no entry with that
    // reference.
    expect(rules.getZoneCard(deck, 'sb', { ...legend, refId: 'another' })).toBeNull();
  });

  it('merges entries into copies', () => {
    // Four copies of one card, the second entry being another printing. By default all of them
    // merge, 2 + 1 + 1 = 4. Compared by printing, the first and the third give 3, and the reprint
    // stays apart.
    const main = [
      buildEntry('Opt', 2),
      buildEntry('Opt', 1, { id: 'reprint' }),
      buildEntry('Opt', 1),
    ];
    const quantities = ({ main }: { main: { quantity: number }[] }) =>
      main.map(({ quantity }) => quantity);
    expect(quantities(rules.getMerged({ main }))).toEqual([4]);
    expect(quantities(rules.getMerged({ main }, { comparator: isSamePrinting }))).toEqual([3, 1]);
    // The entries passed in must keep their quantities, so the sums have to go into copies.
    expect(quantities({ main })).toEqual([2, 1, 1]);
  });

  it('maps the icon with the entries, and filters it when asked', () => {
    expect(rules.getPartial(deck, 'name')).toMatchObject({
      featuredCard: { name: 'Walker' },
      sb: [{ name: 'Legend' }],
    });
    // Without the option the icon is the same object as before, although the filter refuses
    // everything.
    expect(rules.filter(deck, () => false).featuredCard).toBe(walker);
    expect(rules.filter(deck, () => false, { featuredCard: true })).toMatchObject({
      featuredCard: null,
      main: [],
    });
  });
});

describe('names', () => {
  // The rows cover a name that is trimmed and hyphenated, a blank name without an id, and a
  // "Precon:" name, which turns into "starter-deck" for the source "arena_user" but not for
  // "paper".
  it.each([
    [{ id: 'x', name: ' Mono Red ' }, '/decks/mono-red/x'],
    [{ name: ' ' }, `/decks/unnamed-deck/${NIL_UUID}`],
    [{ id: 'x', name: 'Precon: Red', source: 'arena_user' }, '/decks/starter-deck/x'],
    [{ id: 'x', name: 'Precon: Red', source: 'paper' }, '/decks/precon-red/x'],
  ])('addresses %j', (deck, url) => expect(rules.getURL(deck)).toBe(url));

  // The keys of the diff make the title, even though their lists are empty here. Three are still
  // listed by name, while four are summed up.
  it.each([
    [{ main: [], sb: [], maybe: [] }, 'Main, Side, Ideas'],
    [{ featuredCard: [], name: [] }, 'Deck Icon, Name'],
    [{ main: [], sb: [], name: [], notes: [] }, 'Multiple changes'],
  ])('titles a change of %j', (diff, title) => expect(rules.getChangeTitle({ diff })).toBe(title));
});

describe('the command zone', () => {
  // Sorted, so that the expectations don't depend on the order in which the colours are found.
  const colors = (deck: Parameters<typeof rules.getColors>[0]) =>
    rules
      .getColors(deck)
      .map(({ code }) => code)
      .sort();

  it('tells a companion by its copy in the sideboard', () => {
    const deck = buildDeck({
      format: 'commander',
      main: [shock],
      command: [companion],
      sb: [companion],
    });
    // The companion is the one entry in the command zone. `hasCommander` counts it, but
    // `getCommanders` doesn't, which leaves room for a commander, gives the plural and yields no
    // colours, although Shock in main is red.
    expect([
      rules.hasCompanion(deck),
      rules.hasCommander(deck),
      rules.canAddCommander(deck),
    ]).toEqual([true, true, true]);
    expect([rules.getCommanderPlurality(deck), colors(deck)]).toEqual(['s', []]);

    const led = { ...deck, command: [companion, legend] };
    // Legend is now the one commander, and the companion's white stays out.
    expect([rules.getCommanderPlurality(led), colors(led)]).toEqual(['', ['G']]);
    // Companions count here, so two entries exceed the maximum of 1.
    expect(rules.hasCommander(led, { minimum: 0, maximum: 1 })).toBe(false);
    // None of the three has a copy in the sideboard, so all count as commanders and reach the
    // maximum of 3. Their number matters, not whether Shock could lead.
    expect(rules.canAddCommander({ ...led, command: [legend, walker, shock] })).toBe(false);
    expect(rules.getCommanderResultFilter(led)({ ...legend, id: 'reprint', refId: 'other' })).toBe(
      false,
    );
  });

  it('leaves the sideboard out of a limited deck’s colours', () => {
    // Red comes from main and green from the sideboard, so the result shows which zones were read.
    const zones = { main: [shock], sb: [legend] };
    expect([colors({ ...zones, format: 'draft' }), colors({ ...zones, format: 'pauper' })]).toEqual(
      [['R'], ['G', 'R']],
    );
  });

  it.each([
    ['a legend', legend, ['commander', 'brawl', 'pauper commander']],
    ['a plain creature', entry({ name: 'Bear' }), ['pauper commander']],
    ['a planeswalker', walker, ['brawl', 'oathbreaker']],
    ['an instant', shock, ['oathbreaker']],
    [
      'Grist',
      { ...walker, name: 'Grist, the Hunger Tide' },
      ['commander', 'brawl', 'pauper commander', 'oathbreaker'],
    ],
    [
      'a card that says so',
      entry({ type_line: 'Artifact', oracle_text: 'This can be your commander.' }),
      ['commander', 'brawl', 'pauper commander'],
    ],
    [
      'a Background',
      entry({ type_line: 'Enchantment — Background' }),
      ['commander', 'brawl', 'pauper commander', 'oathbreaker'],
    ],
  ])('offers %s where it may lead', (_, card, formats) => {
    const all = ['commander', 'brawl', 'pauper commander', 'oathbreaker'];
    // `filter` keeps the order of `all`, so the rows must list their formats in that order too.
    // These decks have no command zone, which leaves the decision to `canBeCommander`.
    expect(all.filter((format) => rules.getCommanderResultFilter({ format })(card))).toEqual(
      formats,
    );
  });

  it('searches by the format', () => {
    const partner = entry({ type_line: 'Planeswalker', oracle_text: 'Partner' });
    // Takes the values alone, so the test doesn't depend on the parser's key names. The default
    // pair has no partner text, and thus closes neither kind for oathbreaker.
    const search = (format: string, command = [walker, shock]) =>
      Object.values(rules.getCommanderSearchOpts({ format, command }));
    expect(search('standard brawl')).toEqual(
      expect.arrayContaining([
        'arena,paper',
        'standardbrawl@legal|restricted,future@legal|restricted',
      ]),
    );
    expect(search('duel commander')).toEqual(
      expect.arrayContaining(['paper', 'commander@legal|restricted,future@legal|restricted']),
    );
    expect(search('oathbreaker')).toContain('instant,sorcery,planeswalker,enchantment');
    // Two partner planeswalkers fill that kind, so it disappears from the types.
    expect(search('oathbreaker', [partner, partner])).toContain('instant,sorcery,enchantment');
    expect(rules.getCompanionSearchOpts(null)).toMatchObject({
      games: 'paper',
      '~card_faces.oracle_text': 'Companion —',
    });
  });
});

describe('violations and prices', () => {
  // One problem of the whole deck, one that is tied to its card by name, and one whose name
  // doesn't fit its `oracle_id`, so that a match must come from the id.
  const violations = [
    { message: 'deck' },
    { message: 'shock', zone: 'main', card: 'Shock' },
    { message: 'legend', zone: 'sb', card: 'Another name', oracle_id: legend.oracle_id },
  ];

  // Without a card, the problems that name none are picked, whatever the zone. With a card, the
  // zone must fit as well, unless it is 'all'.
  it.each([
    ['all', undefined, ['deck']],
    ['sb', undefined, ['deck']],
    ['main', { name: 'Shock' }, ['shock']],
    ['sb', { name: 'Shock' }, []],
    ['all', { oracle_id: legend.oracle_id }, ['legend']],
  ])('picks the problems of %s and %j', (zone, card, messages) => {
    expect(rules.getViolations(violations, zone, card).map(({ message }) => message)).toEqual(
      messages,
    );
  });

  // A point that the range doesn't offer gives way to another, as 'high' does to 'market'. Plain
  // objects inherit a member called "constructor", so that row fails if a range is looked up
  // without regard to inherited names.
  it.each([
    ['average', 'eur', 'eur'],
    ['average', 'high', 'market'],
    ['exact', 'high', 'high'],
    ['lowest', 'tix', 'low'],
    ['constructor', 'low', undefined],
  ])('values the range %s with the point %s at %s', (range, point, expected) => {
    expect(rules.getPriceStatsPointForRange(range, { point })).toBe(expected);
  });
});

describe('hyperGeometric', () => {
  // Sums of fractions carry small floating-point errors, which `toEqual` would report.
  const rounded = (chances: number[]) => chances.map((chance) => Number(chance.toFixed(6)));

  // The value at index k is the chance of at most k copies. Among 10 cards with 8 copies just 2
  // are others, so seven draws hold at least 5 copies: the first five values are 0, and the next
  // is 56 / 120 = 0.466667. Seven draws from 5 cards take them all, which makes both copies
  // certain.
  it.each([
    [4, 60, [0.6005, 0.936781, 0.996124, 0.999928, 1]],
    [8, 10, [0, 0, 0, 0, 0, 0.466667, 0.933333, 1, 1]],
    [2, 5, [0, 0, 1]],
    [0, 0, [1]],
  ])('draws seven with %i copies among %i cards', (copies, populationTotal, cumulative) => {
    expect(rounded(hyperGeometric(copies, { populationTotal }).cumulative)).toEqual(cumulative);
  });

  it('gives the odds around the wanted number', () => {
    // The wanted number is 1 when none is given: `lt` is the chance of no copy, 0.6005, and `gte`
    // is the rest, 0.3995.
    const { eq, leq, lt, gt, gte } = hyperGeometric(4, { populationTotal: 60 });
    expect(rounded([eq, leq, lt, gt, gte])).toEqual([0.33628, 0.936781, 0.6005, 0.063219, 0.3995]);
    // One copy can't be drawn three times, and the answer must be a plain 0.
    expect(hyperGeometric(1, { populationTotal: 60, successes: 3 }).gte).toBe(0);
    // Binomial coefficients of this size overflow a double, so the chances can't be computed from
    // them directly. Half of the cards are copies and half are drawn, so by symmetry at most 1000
    // of the 2001 is as likely as at least 1001.
    expect(
      hyperGeometric(2001, { populationTotal: 4002, draws: 2001 }).cumulative[1000],
    ).toBeCloseTo(0.5);
  });
});
