/*
 * Runs searches against a small catalogue of eight printings held in an in-memory database, and
 * compares the cards found, in order, with lists written by hand. A query in the user's language
 * goes through the parser and `searchConditions` to become "key=value" texts, which `searchRows`
 * turns into row numbers; other tests hand over such texts directly. The expected lists follow the
 * order of the names, not that of `CARDS`, unless a search sorts or puts exact names first.
 * Further tests cover face-by-face comparison, sorting, the limits on a request, and a generated
 * check of negation.
 */
import * as fc from 'fast-check';
import { buildBulkCard as card } from '#backend/testing';
import { KEYWORDS_BY_PATH, QueryParser, searchConditions } from '#cards/core/pure';
import { Catalogue } from '../catalogue/catalogue';
import { loadCatalogue } from '../catalogue/load-catalogue';
import { Database } from '../database';
import { fieldKind } from './fields';
import { type Search, searchRows } from './search-rows';

const BOLT = {
  name: 'Lightning Bolt',
  mana_cost: '{R}',
  type_line: 'Instant',
  colors: ['R'],
  oracle_text: 'It deals 3 damage to any target.',
  legalities: { modern: 'legal', standard: 'not_legal' },
};

/**
 * Bolt has two printings with different sets, prices and collector numbers, for the tests of
 * `unique` and sorting. "9", "10a" and "161" would come in another order as plain text. Flash and
 * Flashback differ only in their ending, which shows whether a keyword is matched whole. Adding a
 * card here can change many expected lists below.
 */
const CARDS = [
  card({
    ...BOLT,
    set: 'lea',
    collector_number: '161',
    released_at: '1993-08-05',
    prices: { usd: '400.00' },
  }),
  card({
    ...BOLT,
    set: 'm10',
    collector_number: '9',
    rarity: 'uncommon',
    reprint: true,
    finishes: ['foil'],
    prices: { usd: '2.50' },
  }),
  card({
    name: 'Grizzly Bears',
    set: 'm10',
    collector_number: '10a',
    mana_cost: '{1}{G}',
    colors: ['G'],
    power: '2',
    toughness: '2',
    prices: { usd: '0.10' },
    legalities: { modern: 'legal', standard: 'legal' },
  }),
  card({
    name: 'Jötun Grunt',
    artist: 'Thanh Tuấn',
    mana_cost: '{1}{W}',
    colors: ['W'],
    type_line: 'Creature — Giant',
    power: '4',
    toughness: '3',
    keywords: ['Flashback'],
    oracle_text: '{G}{G}, {T}: Put a +1/+1 counter on it.',
    mtgo_id: 7,
    rarity: 'rare',
  }),
  card({
    name: 'Xenagos, God of Revels',
    mana_cost: '{3}{R}{G}',
    colors: ['G', 'R'],
    type_line: 'Legendary Enchantment Creature — God',
    power: '*',
    toughness: '5',
    keywords: ['Flash', 'First strike'],
    oracle_text: 'Flash',
    rarity: 'mythic',
    legalities: { modern: 'banned', vintage: 'restricted' },
  }),
  card({
    name: 'Fire // Ice',
    layout: 'split',
    // As with a card of two sides, the second cost stands on its face alone.
    mana_cost: '{1}{R}',
    cmc: 4,
    colors: ['R', 'U'],
    card_faces: [
      {
        name: 'Fire',
        mana_cost: '{1}{R}',
        type_line: 'Instant',
        oracle_text: 'It deals 2 damage.',
      },
      {
        name: 'Ice',
        mana_cost: '{1}{U}',
        type_line: 'Instant',
        oracle_text: 'Tap a permanent. Draw a card.',
      },
    ],
  }),
  card({
    name: "Urza's Mine",
    type_line: "Land — Urza's Mine",
    oracle_text: '{T}: Add {C}.',
    oversized: true,
  }),
  card({
    name: 'Fire "Ach!", Run',
    mana_cost: '{2/W}{U/P}',
    colors: ['U', 'W'],
    type_line: 'Legendary Planeswalker — Hans',
    loyalty: '4',
    oracle_text: 'This can be your commander.',
    games: ['arena'],
  }),
];

/**
 * Two names begin with "Fire", so their starts run on to the next sign. A start that fits no card
 * gives undefined, which then fails the comparisons that use it.
 */
const [bolt, bears, grunt, god, fire, mine, hans] = [
  'Lightning',
  'Grizzly',
  'Jötun',
  'Xenagos',
  'Fire //',
  'Urza',
  'Fire "',
].map((start) => CARDS.find(({ name }) => name.startsWith(start))?.name);

describe('searchRows', () => {
  let catalogue: Catalogue;
  const parser = new QueryParser();
  const cardsFound = (search: Search) =>
    searchRows(catalogue.index, search).map((row) => catalogue.cardAt(row));
  // With `unique`, Bolt's two printings share one oracle_id and appear as one name. A condition
  // that fits only one of them, such as `rp:yes`, still finds Bolt.
  const namesFound = (...q: string[]) => cardsFound({ q, unique: 'true' }).map(({ name }) => name);

  // One catalogue serves the tests below, which only search it, so their order doesn't matter.
  beforeAll(async () => {
    const database = new Database(':memory:');
    await loadCatalogue(database, { records: CARDS, fingerprint: '', isSample: false });
    catalogue = new Catalogue(database, 'drawn');
  });

  // Some rows turn on what is left out. `mv>=3` skips Fire // Ice although its `cmc` is 4, since
  // each half costs 2. `c<=rg` skips the colourless Mine. `usd<1 t:instant` finds nothing, because
  // Fire // Ice has no price and a missing one doesn't count as low. `pow<=2` passes over the
  // power "*". `o:card+draw` finds nothing although Ice has both words, in the other order. `n:.*`
  // finds nothing, so it isn't read as a pattern.
  it.each([
    ['bolt light', [bolt]],
    ['fire -ice', [hans]],
    ['jotun', [grunt]],
    ['a:"thanh tuan"', [grunt]],
    ['t:creature xenagos, g', [god]],
    ['n:xenagos,grunt', [grunt, god]],
    ["urza's", [mine]],
    ['urzas', [mine]],
    ['n:urza´s', [mine]],
    ['n:"urzas mine"', [mine]],
    ['n="urzas mi"', [mine]],
    ['t:urzas', [mine]],
    ['-n:urzas t:land', []],
    ['usd<1 t:instant', []],
    ['-banned:modern', []],
    ['year=2019', []],
    ['prix-fixe:x', []],
    ['n=fire', [fire, hans]],
    ['n=bolt', []],
    ['t:creature -t:legendary', [bears, grunt]],
    ['t=creature+enchantment', []],
    ['o:"draw a card"', [fire]],
    ['o:card+draw', []],
    ['o:"+1/+1"', [grunt]],
    ['text:{G}{G}+{T}', [grunt]],
    ['o:counter,permanent', [fire, grunt]],
    ['t:instant -o:draw', [bolt]],
    ['c:rg', [fire, bears, bolt, god]],
    ['c=r', [bolt]],
    ['c>=rg', [god]],
    ['c>r', [fire, god]],
    ['c<=rg', [bears, bolt, god]],
    ['c<rg', [bears, bolt]],
    ['c:c', [mine]],
    ['c!=r t:instant', [fire]],
    ['mv=2 t:instant', [fire]],
    ['mv>=3', [hans, god]],
    ['mv!=2 t:creature', [god]],
    ['pow>tou', [grunt]],
    ['pow<=2', [bears]],
    ['pow:*', [god]],
    ['mv<loy', [hans]],
    ['r:c s:m10', [bears]],
    ['r>=r', [grunt, god]],
    ['r>s', []],
    ['s:m1', []],
    ['cn>9', [bears, bolt]],
    ['price<2.5', [bears]],
    ['price:2.50', [bolt]],
    ['finish:foil', [bolt]],
    ['k:strike', [god]],
    ['l:modern', [bears, bolt]],
    ['l:vintage', [god]],
    ['l:modern@banned', [god]],
    ['rp:yes', [bolt]],
    ['m:{r}{g}', [god]],
    ['m:2rg', [god]],
    ['m:3', [god]],
    ['m:{U/P}', [hans]],
    ['m={1}{u}', [fire]],
    ['m=r', [fire, bolt]],
    ['is:commander', [hans, god]],
    ['not:commander t:creature', [bears, grunt]],
    ['is:vanilla', [bears]],
    ['is:bear', [bears]],
    ['is:frenchvanilla', [god]],
    ['is:multi', [fire]],
    ['not:permanent', [fire, bolt]],
    ['not:historic c:g', [bears]],
    ['n:.*', []],
    ['n:"\' OR 1=1 --"', []],
  ])('finds %s', (query, names) => {
    expect(namesFound(...searchConditions(parser.parseQuery(query)))).toEqual(names);
  });

  // These texts skip the parser and reach forms that a query may not produce. `$ne` stands for a
  // missing value, so `colors=W,$ne` finds white cards and the colourless Mine. `%2B` is a literal
  // plus, which would otherwise join two words. Keys that are no fields, such as `sort` or
  // `__proto__`, narrow nothing. In the last row Bolt comes before Hans, against the order of
  // names, because "Fire" and "Lightning Bolt" are exact names and "Fire "Ach!", Run" merely
  // begins with one.
  it.each([
    [
      [':colors=R,G', '!colors=W,U,B'],
      [bears, bolt, god],
    ],
    [['colors=W,$ne'], [hans, grunt, mine]],
    [['~:keywords=Flash'], [god]],
    [['~:keywords=Flash+First strike'], [god]],
    [['#card_faces.oracle_text="3 damage" || "a card"', '#!card_faces.oracle_text="tap"'], [bolt]],
    [[':legalities=modern@legal|restricted', '!legalities=standard@legal|restricted'], [bolt]],
    [['mana_cost='], [mine]],
    [['mana_cost={1}{U}'], [fire]],
    [
      ['~mana_cost=2/W,G', '~!mana_cost={1}'],
      [hans, god],
    ],
    [['mtgo_id=$exists'], [grunt]],
    [['prices=$exists'], [bears, bolt]],
    [
      ['prices=$ne', 'oversized=no', 'games=paper'],
      [fire, grunt, god],
    ],
    [['~card_faces.oracle_text=%2B1/%2B1'], [grunt]],
    [['property=id', 'sort=name', 'set_code=', '__proto__=1', 'set_code="LEA","x"'], [bolt]],
    [['tags.name=anything'], []],
    [['~:^name=urza s m'], [mine]],
    [['~:^name="Fire "Ach!", Run","Xenagos, God"'], [hans, god]],
    [['~:^name="Fire","Lightning Bolt"'], [fire, bolt, hans]],
  ])('reads the conditions %j', (q, names) => {
    expect(namesFound(...q)).toEqual(names);
  });

  // Nap costs 1 and Giant has power 4, so `mv<pow` would find row 0 if values of different faces
  // were mixed. Only Walker satisfies `mv<loy`, with 2 against 5, though Giant on the same card
  // costs 5. Star's "*" and "1+*" are no numbers: they count as unequal, and `mv>pow` fails for
  // them, so its negation finds row 2.
  it('compares each face with itself alone', async () => {
    const layout = 'adventure';
    const front = {
      name: 'Giant',
      mana_cost: '{5}',
      type_line: 'Creature',
      power: '4',
      toughness: '4',
    };
    const faces = [front, { name: 'Nap', mana_cost: '{1}', type_line: 'Instant' }];
    const walker = { name: 'Walker', mana_cost: '{2}', type_line: 'Planeswalker', loyalty: '5' };
    const records = [
      card({ name: 'Giant // Nap', layout, card_faces: faces }),
      card({ name: 'Giant // Walker', layout, card_faces: [front, walker] }),
      card({ name: 'Star', power: '*', toughness: '1+*', mana_cost: '{1}' }),
    ];
    const database = new Database(':memory:');
    await loadCatalogue(database, { records, fingerprint: '', isSample: false });
    const { index } = new Catalogue(database, 'drawn');
    const found = Object.fromEntries(
      ['mv>pow', 'mv<pow', 'mv<loy', 'pow=tou', 'pow!=tou', '-mv>pow'].map((query) => [
        query,
        searchRows(index, { q: searchConditions(parser.parseQuery(query)) }),
      ]),
    );
    expect(found).toEqual({
      'mv>pow': [0, 1],
      'mv<pow': [],
      'mv<loy': [1],
      'pow=tou': [0, 1],
      'pow!=tou': [2],
      '-mv>pow': [2],
    });
  });

  it('knows the field behind every keyword', () => {
    // `is` and `not` stand for many different tests and name no field, so they have no kind.
    const paths = Object.keys(KEYWORDS_BY_PATH).filter((path) => !/^(is|not)$/.test(path));
    expect(paths.filter((path) => !fieldKind(path))).toEqual([]);
  });

  it('refuses a text that is not "key=value", but nothing that the parser makes', () => {
    // In each of these, another operator comes where the "=" must follow the key: in "mv>=1" the
    // ">" already ends the key, so the pattern fails.
    for (const text of ['mv>=1', 'arena_id>0', 'name:Shock']) {
      expect(() => namesFound(text)).toThrow('key=value');
    }
    for (const query of [':', 'lim-dûl:x', '"a b":c', '>a<b', 'Circle of Protection: Red']) {
      expect(() => namesFound(...searchConditions(parser.parseQuery(query)))).not.toThrow();
    }
  });

  it('sorts numbers by size, with missing values last, and keeps the first printing of each card', () => {
    const market = 'prices.tcgplayer.prices.market';
    const numbers = (search: Search) =>
      cardsFound(search)
        .slice(0, 3)
        .map((found) => found.collector_number);
    expect(numbers({ sort: [market] })).toEqual(['10a', '9', '161']);
    expect(numbers({ sort: [`-${market}`] })).toEqual(['161', '9', '10a']);
    // Sorting comes before `unique`, so the dearest Bolt (400.00) stays and its second printing
    // (2.50) drops out. Bears follow at 0.10, then a card without a price, whose collector number
    // is "1".
    expect(numbers({ sort: [`-${market}`], unique: 'oracle_id' })).toEqual(['161', '10a', '1']);
    // Sets descend, so m10 precedes lea. Within m10 the second key puts "9" before "10a", by
    // number.
    expect(numbers({ q: ['set_code=m10,lea'], sort: ['-set_code', 'collector_number'] })).toEqual([
      '9',
      '10a',
      '161',
    ]);
  });

  // The 30,001 ids stay below the limit of 120,000 pieces, and plain codes don't count as tried
  // words. The same words for a name exceed the 5000 allowed, whether commas make them separate
  // alternatives or spaces make them one long term. The last text is short, but its 301 parts
  // joined by "||" exceed the 250 conditions.
  it('takes any number of ids, but not of terms that must each be tried on every text', () => {
    const many = Array.from({ length: 30_000 }, (_, at) => `x${at}`).join(',');
    expect(namesFound(`id=${many},${CARDS[0]?.id}`)).toEqual([bolt]);
    expect(() => namesFound(`~name=${many}`)).toThrow('too many terms');
    expect(() => namesFound(`~name=${many.replaceAll(',', ' ')}`)).toThrow('too many terms');
    expect(() => namesFound(`id=x${' || id=x'.repeat(300)}`)).toThrow('too many terms');
  });

  it('gives up a search that keeps the processor busy, but not one that only had to wait', () => {
    let [clock, used] = [0, 0];
    // Each look at the clock moves it on by five seconds, so `TimeLimit.check` gets past its cheap
    // test and asks for the processor's time. That stays at 0 here, which leaves the full second,
    // and the search goes on.
    const now = vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000));
    const usage = vi.spyOn(process, 'threadCpuUsage').mockReturnValue({ user: 0, system: 0 });
    try {
      expect(namesFound('~name=bolt')).toEqual([bolt]);
      // The usage is in microseconds, so each call adds 5000 ms. The limit is set at 5000 + 1000 =
      // 6000 ms, and the first check reads 10,000 ms and refuses.
      usage.mockImplementation(() => ({ user: (used += 5_000_000), system: 0 }));
      expect(() => namesFound('~name=bolt')).toThrow('too complex');
    } finally {
      // Without this the next test would still see a processor that is always busy, and its
      // searches would be refused.
      now.mockRestore();
      usage.mockRestore();
    }
  });

  it('divides the catalogue between any condition and its negation', async () => {
    // The comma separates the pieces in this string, so it has to be added on its own.
    const piece = fc.constantFrom(...'r,+,", ,(,\\,>,=,2,{,},$ne, || ,@,name='.split(','), ',');
    const field = fc.constantFrom(
      'name',
      'colors',
      'mana_cost',
      'legalities',
      'card_faces.power',
      'promo',
      'prices',
    );
    await fc.assert(
      fc.property(
        fc.constantFrom('', '~', '~:', ':', '#', '~:^'),
        field,
        fc.array(piece),
        (prefix, path, pieces) => {
          const condition = `${prefix}${path}=r${pieces.join('')}`;
          // No `unique` here: both printings of Bolt must be counted, each on one side or the
          // other.
          const rows = [condition, `!${condition}`].flatMap((text) =>
            searchRows(catalogue.index, { q: [text] }),
          );
          // The default sort compares numbers as text, which is right only up to row 9; with more
          // than ten cards, 10 would come before 2. Equality shows that no row is missing and that
          // none satisfies both the condition and its negation.
          expect(rows.sort()).toEqual(CARDS.map((_, row) => row));
        },
      ),
      { seed: 1, numRuns: 500 },
    );
  });
});
