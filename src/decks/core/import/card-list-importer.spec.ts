/*
 * Runs the importer against a local back end that serves the small catalogue in `CARDS`, and
 * checks what becomes of plain texts, deck files in XML and tables. `outcomes` joins lines to one
 * text, parses it and gives a short string for each result, so that a changed printing, finish,
 * zone or warning shows in one comparison. The back end is started once and shared, while the
 * importer, the search client and the card cache are new for each test. Some tests spy on the
 * search to count requests or to make them fail.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { firstValueFrom, of, throwError } from 'rxjs';
import { buildBulkCard, type BulkCard, TestBackend } from '#backend/testing';
import {
  type Card,
  CardCacheQuery,
  type CardListCard,
  CardPopulater,
  CardSearchClient,
  CurrencyService,
  DEFAULT_CURRENCY_CONFIG,
} from '#cards/core';
import { MemoryCardCacheQuery } from '#cards/core/testing';
import { provideLocalBackend } from '#core/testing';
import { CardListExporter } from '../export';
import { CardListImporter } from './card-list-importer';
import { ImportLookupError } from './import-lookup-error';
import type { ImportLine } from './import-result';

const NAME_ONLY = 'Exact match not found. Using name only.';
const FOIL_ONLY = "Printing does not exist for the requested finish: 'nonfoil'. Changed to 'foil'";
/**
 * The full stop behind 128 is what remains of the note about the chosen set, which the test of
 * table cells cuts out of the line before it compares.
 */
const FIRE_IN_DOUBT = "3 Fire // Ice apc 128. Please check the copies: '3 (1 foil)'.";
/**
 * Two tables share this result, although they mark foil with different letters.
 */
const FOG_FOIL = ['1 Fire // Ice apc 128', '1 Fog lea 1 foil', '1 Fog 4ed 1'];
const KONGMING = 'Kongming, "Sleeping Dragon"';
const FABLE = 'Fable of the Mirror-Breaker // Reflection of Kiki-Jiki';

/**
 * A printing comes in nonfoil and foil unless `more` says otherwise, as it is spread last.
 */
const print = (name: string, set: string, collector_number: string, more?: Partial<BulkCard>) =>
  buildBulkCard({ name, set, collector_number, finishes: ['nonfoil', 'foil'], ...more });

/**
 * Tests refer to these by index, as in `CARDS[3]` for the Opt with number 66, and `entry` also
 * derives quantities from the index. A new printing belongs at the end, and a new printing of a
 * name used here can change which one a bare name finds.
 */
const CARDS = [
  print('Bolt', 'new', '7', { released_at: '2024-01-01', finishes: ['foil'], mtgo_id: 30 }),
  print('Bolt', 'm10', '146', { mtgo_id: 10, mtgo_foil_id: 11, multiverse_ids: [191] }),
  print('Opt', 'm10', '65', { arena_id: 500, finishes: ['nonfoil', 'etched'] }),
  print('Opt', 'm10', '66', { frame_effects: ['extendedart'] }),
  print('Fire // Ice', 'apc', '128'),
  print('Fireworks // Nameless Card', 'apc', '1'),
  print('Order // Chaos', 'apc', '132'),
  print('Settle the Score', 'dom', '103'),
  print('Goblin', 'tok', '1', { layout: 'token' }),
  print(KONGMING, 'ptk', '9', { mtgo_id: 40 }),
  print('Sleeping Dragon Egg', 'ptk', '10', { mtgo_id: 41 }),
  print('"Ach! Hans, Run!"', 'unh', '116'),
  print(FABLE, 'neo', '141', { mtgo_id: 50 }),
  // Searches give paper printings first.
  print('Shock', 'pro', '1', { mtgo_id: 60, finishes: ['foil'] }),
  print('Shock', 'web', '1', { mtgo_id: 61, digital: true }),
  print('Arwen Undómiel', 'ltr', '194', { mtgo_id: 70 }),
  print('Summon: Choco/Mog', 'fin', '35'),
  print('Steam Vents', 'grn', '257'),
  print('Steam Vents // Steam Vents', 'agrn', '5', { layout: 'art_series' }),
  print('Delayed Blast Meteor', 'clb', '676'),
  print('Only Online', 'yone', '1', { digital: true, games: ['arena'] }),
  print('Nicol, the Elder', 'leg', '1'),
  print('Krenko, Mob Boss', 'rvr', '114', { type_line: 'Legendary Creature — Goblin' }),
  print('Plow', 'mh3', '1', { set_name: 'Modern Horizons 3' }),
  print('Fog', '6ed', '1', { set_name: 'Classic Sixth Edition' }),
  print('Fog', '4ed', '1', { set_name: 'Fourth Edition' }),
  print('Fog', 'lea', '1', { set_name: 'Limited Edition Alpha' }),
];

/** What became of a line: "2 Bolt m10 146 foil sb", then its warning or error. */
function outcome({ card, parsed, warning, err }: ImportLine): string {
  // The usual finish and zone become empty and are filtered out below, so only foil, etched and
  // zones other than main appear. Replacing `nonfoil` leaves a plain `foil` as it is.
  const finish = parsed?.details.finish.replace('nonfoil', '');
  const zone = parsed?.zone?.replace('main', '');
  // The quantity is made a string because `filter(Boolean)` would drop the number 0, and some
  // tables are expected to give `0 Opt m10 65`.
  const found = card && [
    `${card.quantity}`,
    card.name,
    card.set_code,
    card.collector_number,
    finish,
    zone,
  ];
  // A line without a card shows as `-`, followed by its warning or error if it has one.
  return [...(found ?? ['-']), warning, err?.message].filter(Boolean).join(' ');
}

describe('CardListImporter', { timeout: 60_000 }, () => {
  let backend: TestBackend;
  let importer: CardListImporter;
  let search: CardSearchClient;

  // The lines are parsed as one text, so each can influence how the others are read. Tests of
  // tables therefore drop the header's result with `slice(1)`.
  const outcomes = async (...lines: string[]) =>
    (await importer.parse(lines.join('\n'))).lines.map(outcome);

  // Starting the back end is slow, so it happens once for all tests and has a limit of 60 seconds
  // of its own.
  beforeAll(async () => void (backend = await TestBackend.start({ cards: CARDS })), 60_000);
  afterAll(() => backend.stop());
  beforeEach(() => {
    // A cache of its own for each test keeps cards found by one from answering the lookups of the
    // next, which would change the requests that the spies count.
    const cache = { provide: CardCacheQuery, useValue: new MemoryCardCacheQuery() };
    TestBed.configureTestingModule({ providers: [provideLocalBackend(backend), cache] });
    importer = TestBed.inject(CardListImporter);
    search = TestBed.inject(CardSearchClient);
  });
  // Spies on the console would otherwise outlast their test, as the console isn't rebuilt with the
  // injector.
  afterEach(() => vi.restoreAllMocks());

  describe('with a text', () => {
    // Name and number win over the set where both fit a printing: `(M10) 7` gives the Bolt of
    // `new`, which exists in foil only, hence the second remark. Number 65 in M10 is an Opt, so
    // for `(M10) 65` name and set decide. `Fire` stands for the whole card `Fire // Ice`.
    it('takes the printing asked for, or says what it took instead', async () => {
      expect(
        await outcomes(
          '4 Bolt (M10) 146 F',
          '1 Bolt (M10) 7',
          '1 Bolt (M10) 65',
          '1 Bolt (NEW) 7 E',
          '2 Fire',
          'SB: 1 Goblin',
          `1 ${FABLE}`,
        ),
      ).toEqual([
        '4 Bolt m10 146 foil',
        `1 Bolt new 7 foil Exact match not found. Using name and collector number. ${FOIL_ONLY}`,
        '1 Bolt m10 146 Exact match not found. Using name and set code.',
        "1 Bolt new 7 foil Printing does not exist for the requested finish: 'etched'. Changed to 'foil'",
        '2 Fire // Ice apc 128',
        '1 Goblin tok 1 sb',
        `1 ${FABLE} neo 141`,
      ]);
    });

    it('asks for every printing of a bare name only where it finds none on paper', async () => {
      const find = vi.spyOn(search, 'requireAllCards');
      expect(await outcomes('1 Opt', '1 Only Online')).toEqual([
        '1 Opt m10 65',
        '1 Only Online yone 1',
      ]);
      const searches = find.mock.calls.map(([options]) => options);
      // A search without `unique` asks for every printing. Opt is found on paper by the first kind
      // of search, so only the digital card may appear here.
      const forAll = searches.filter((options) => !options?.unique);
      expect(forAll).toMatchObject([{ '~:^name': '"only online"' }]);
    });

    it('adds up equal lines, reports the names it lacks, and caches what it found', async () => {
      const put = vi.spyOn(TestBed.inject(CardPopulater), 'put');
      const result = await importer.parse(
        '2 Bolt (M10)\n1 Nothing\n1 Bolt (M10)\n1 Void\nVoid\nBolt',
      );
      // The line without a count stands for one copy and joins the M10 lines, so 2 + 1 + 1 = 4.
      // Names that weren't found are given in lower case and once for each line, so `void` appears
      // twice.
      expect(result).toMatchObject({
        type: 'text',
        cards: [{ name: 'Bolt', quantity: 4, zone: 'main', details: { finish: 'nonfoil' } }],
        failures: ['nothing', 'void', 'void'],
        warnings: [],
      });
      expect(put.mock.calls[0]?.[0]).toMatchObject([{ name: 'Bolt' }]);
    });

    it('knows a set by the names that other programs give it', async () => {
      // The catalogue calls these sets Fourth Edition, Limited Edition Alpha and Classic Sixth
      // Edition, so none of the names here matches literally.
      const lines = ['1 Fog [Fourth Edition 1995]', '1 Fog [Alpha]', '1 Fog (6th Edition)'];
      const rows = ['qty,name,edition', '1,Fog,4th Edition', '1,Fog,Alpha Edition', '1,Fog,6th'];
      const found = ['1 Fog 4ed 1', '1 Fog lea 1', '1 Fog 6ed 1'];
      expect(await outcomes(...lines)).toEqual(found);
      expect((await outcomes(...rows)).slice(1)).toEqual(found);
    });

    it('takes the printings of the set that stands above them', async () => {
      const lists = [
        ['Fourth Edition', '2 Fog', '1 Opt', '', '=== Alpha (LEA) ===', '1 Fog', 'Other', '3 Fog'],
        // Copied from a shop, a set stands below its card.
        ['Opt', 'Fourth Edition', 'Fog', 'Fourth Edition'],
        ['From Fourth Edition:', '2 Fog'],
      ];
      const [boxes = [], cart = [], sorted = []] = await Promise.all(
        lists.map((list) => outcomes(...list)),
      );
      // What a bare `1 Fog` finds is looked up rather than written down, so the test doesn't
      // depend on which printing that is.
      const latest = (await outcomes('1 Fog'))[0];
      // `Other` is no set and ends the one above it, so the last Fog is found as a bare name.
      // `replace` changes only the first 1, which is the count.
      expect(boxes.filter((line) => /Fog/.test(line))).toEqual([
        '2 Fog 4ed 1',
        '1 Fog lea 1',
        latest?.replace('1', '3'),
      ]);
      // Fourth Edition has no Opt here. The set came from a heading and not from the line itself,
      // so the card is found elsewhere without a warning.
      expect(boxes[2]).toBe('1 Opt m10 65');
      // In this list the set names follow the cards, so the one above Fog belongs to Opt and must
      // not be used for Fog.
      expect(cart[2]).toBe(latest);
      expect(sorted[1]).toBe('2 Fog 4ed 1');
    });

    it('reports no remark about the list, but every name that may be a card', async () => {
      const remarks = ['https://example.com/decks/12', 'Author: Ada', 'Date: 3 May 2024'];
      const { failures } = await importer.parse(
        [...remarks, 'Shokc', '', 'Bolt', 'Opt'].join('\n'),
      );
      // The list has no counts, so a misspelt name looks much like a remark; only the former may
      // be reported.
      expect(failures).toEqual(['shokc']);
      const counted = [...remarks, '1st place, Ada', '2 Bolt', '1 Shokc', '2 Opt # maybe one'];
      const { failures: missed, lines } = await importer.parse(counted.join('\n'));
      // `maybe` stands in a comment behind the card here, so it must not move the card out of the
      // main deck.
      expect([missed, lines.at(-1)?.zone]).toEqual([['shokc'], 'main']);
    });

    it('takes a name without a count among counted cards, and tells a mistake from a heading', async () => {
      // Opt is no token, so `Opt Token` is a mistake, while Goblin has the token layout and is
      // found. `Removal` and `Burn` stand above cards and count as headings; `Fogg` has nothing
      // below it and is reported.
      const { lines, failures } = await importer.parse(
        'Removal\n2 Bolt\nOpt\nShock x3\n2 Bird\n1 Opt Token\n1 Goblin Token\n\nBurn\n1 Fire\nFogg',
      );
      expect(lines.flatMap((line) => (line.card ? outcome(line) : []))).toEqual([
        expect.stringMatching(/^2 Bolt/),
        '1 Opt m10 65',
        expect.stringMatching(/^3 Shock/),
        '1 Goblin tok 1',
        '1 Fire // Ice apc 128',
      ]);
      expect(failures).toEqual(['bird', 'opt token', 'fogg']);
    });

    it('tells of cards and copies in a form that it cannot read, but not of headings', async () => {
      const { lines, warnings } = await importer.parse(
        'Order #12345\n2 Bolt (1 foil)\n\nPlayset of Shock\nCard draw\n1 Opt (M10) 65',
      );
      expect(warnings).toEqual(['playset of shock']);
      expect(lines.flatMap(({ isUnsure, text }) => (isUnsure ? text : []))).toEqual([
        '2 Bolt (1 foil)',
      ]);
      // The catalogue holds `Order // Chaos`, and a half is enough to find a card elsewhere, so
      // the order number on the first line is a likely mix-up.
      expect(lines[0]?.card).toBeUndefined();
      const [named] = (await importer.parse('2 Plow (Modern Horizons 3)')).lines;
      // The set is given by its full name in brackets, where other lines have its code, and that
      // must not raise a doubt.
      expect([named?.card?.set_code, named?.warning]).toEqual(['mh3', undefined]);
    });

    it('finds a name without its punctuation, and tells what alone among cards is none', async () => {
      const text = ['Ach Hans Run *CMDR*', '1 Bolt', '1 Opt', 'Shokc', '1 Fire'];
      const { lines, failures } = await importer.parse(text.join('\n'));
      // The line lacks the quotes, the exclamation marks and the comma of the name, and its mark
      // still makes the card the commander.
      expect(lines[0]).toMatchObject({ card: { name: '"Ach! Hans, Run!"' }, role: 'commander' });
      expect(failures).toEqual(['shokc']);
      // No word of a printing that was used instead.
      expect(lines[3]?.warning).toBeUndefined();
    });

    it('takes the second half of a card for it only where copies are counted', async () => {
      const guesses = async (text: string) =>
        (await importer.parse(text)).lines.filter(({ isGuess }) => isGuess).length;
      // `Ice` is the second half of `Fire // Ice`. Alone on a line it could be a heading, so the
      // match is marked as a guess; with a count of 2 it can only be a card.
      expect([await guesses('Ice\nBolt\nOpt'), await guesses('2 Ice\n1 Bolt')]).toEqual([1, 0]);
    });

    it('puts tokens beside the deck, and no card for its heading', async () => {
      // The heading stands above a card that is no token. Opt therefore stays in the zone that was
      // open before, main or sideboard, and only Goblin goes to `maybe`.
      for (const [heading, zone] of [
        ['Tokens', ''],
        ['Sideboard\n1 Opt\nTokens', ' sb'],
      ] as const) {
        expect((await outcomes(heading, '1 Opt', '1 Goblin')).slice(-2)).toEqual([
          `1 Opt m10 65${zone}`,
          '1 Goblin tok 1 maybe',
        ]);
      }
    });

    it('marks one or two cards that stand apart in a list of single copies as commanders', async () => {
      const leadersOf = async (text: string) =>
        (await importer.parse(text)).lines.flatMap(({ role, card }) => (role ? card?.name : []));
      // A single card, then a gap, then the deck: Bolt leads. The 20 Islands don't spoil the list
      // of single copies.
      expect(await leadersOf('1 Bolt\n\n1 Opt\n1 Shock\n20 Island')).toEqual(['Bolt']);
      // The leaders may also stand last, behind the sideboard, and without counts.
      expect(await leadersOf('Opt\nShock\nWeb\n\nSideboard\nFire\n\nBolt\nArwen Undomiel')).toEqual(
        ['Bolt', 'Arwen Undómiel'],
      );
      expect(await leadersOf('Bolt\n\nOpt\nShock\n20 Island')).toEqual(['Bolt']);
      // With four copies of each card this is no list of single copies, so the Fire that stands
      // apart gets no role.
      expect(await leadersOf('4 Bolt\n\n4 Opt\n4 Shock\n\n1 Fire')).toEqual([]);
      // The card apart has a heading that already says what it is, so it is no leader.
      expect(await leadersOf('1 Opt\n1 Shock\n1 Fire\n\nWishlist\n1 Bolt')).toEqual([]);
    });

    // Set, number, name and count come in an unusual order here; all four must still be used, as
    // 66 picks the other Opt than a bare name does.
    it('reads lines in forms that it does not know, by the names in them', async () => {
      expect(await outcomes('M10 66 Opt x4', 'M10 146 Bolt x1', 'APC 128 Fire x2')).toEqual([
        '4 Opt m10 66',
        '1 Bolt m10 146',
        '2 Fire // Ice apc 128',
      ]);
      // `Stk.` is an unknown word between count and name. It may be passed over, whereas the word
      // before Shock may not.
      const found = await outcomes('3 Stk. Opt', '2 Stk. Fire', '1 Stk. Plow', '1 Old Shock');
      // "Old" may belong to the name of another card.
      expect(found).toEqual([
        '3 Opt m10 65',
        '2 Fire // Ice apc 128',
        '1 Plow mh3 1',
        expect.not.stringMatching(/^1 Shock/),
      ]);
    });

    it('takes a number behind a card for its copies, and tells of counts in words', async () => {
      // Two numbers follow the second card. The one before the unit for pieces gives 3 copies, and
      // the price of 50 is left alone.
      expect(await outcomes('Opt (M10) - 2 pcs', 'Fire (APC) - 3 шт. - 50 руб.')).toEqual([
        '2 Opt m10 65',
        '3 Fire // Ice apc 128',
      ]);
      const { lines } = await importer.parse('two Opt\ntwo Fire\ntwo Plow');
      expect(lines.map(({ isUnsure }) => isUnsure)).toEqual([true, true, true]);
    });

    it('names a mark on some lines that it cannot read, and reads a card on two lines', async () => {
      const { lines } = await importer.parse('1 Opt ✨\n1 Fog\n1 Plow\n2 Fire');
      // Only the line with the mark is in doubt; the three without it are not affected.
      expect(lines.map(({ isUnsure }) => !!isUnsure)).toEqual([true, false, false, false]);
      const scanned = [
        'Fog',
        'Limited Edition Alpha · #1 · Foil',
        'Plow',
        'Modern Horizons 3 · #1',
      ];
      // Four lines give two results, since each second line holds set, number and finish of the
      // name above it.
      expect(await outcomes(...scanned)).toEqual(['1 Fog lea 1 foil', '1 Plow mh3 1']);
    });

    it('knows the commander and the sideboard under headings that it cannot read', async () => {
      const edh = await importer.parse(
        'Velitel\n1 Krenko, Mob Boss\n\nKouzla\n1 Opt\n1 Fire\n1 Fog',
      );
      // The headings mean nothing to the importer, so it has to go by the cards: a legendary
      // creature alone in the first group.
      expect(edh.lines.flatMap(({ role, card }) => (role ? card?.name : []))).toEqual([
        'Krenko, Mob Boss',
      ]);
      const deck = ['Lek', '4 Opt', '4 Fire', '12 Island', '', 'Sidlek', '3 Plow'];
      // Island isn't in the catalogue and gives no card, so there are three zones for four counted
      // lines.
      expect((await importer.parse(deck.join('\n'))).cards.map(({ zone }) => zone)).toEqual([
        'main',
        'main',
        'sb',
      ]);
    });

    it('takes what follows a whole deck below an unknown heading for ideas or its sideboard', async () => {
      const zonesOf = async (text: string) =>
        (await importer.parse(text)).cards.map(({ zone }) => zone).join(' ');
      // With its commander the deck has 1 + 98 + 1 = 100 cards and is complete, so what follows is
      // taken for `maybe`.
      const led = '1 Krenko, Mob Boss *CMDR*\n98 Plow\n1 Opt';
      expect(await zonesOf(`${led}\nDid not make it\n1 Fire\n1 Fog`)).toBe(
        'main main main maybe maybe',
      );
      // Here 4 + 56 = 60 cards and no commander make a whole deck, so the rest goes to the
      // sideboard. The second unknown heading doesn't change that.
      expect(await zonesOf('4 Opt\n56 Plow\nVarapakka\n2 Fire\nMuut\n1 Fog')).toBe(
        'main main sb sb',
      );
    });

    it('takes a name above counted cards for a heading among others, and else asks', async () => {
      const named = '1 Opt\n\nRamp\n1 Shock';
      const listed = async (text: string) =>
        (await importer.parse(text)).lines.flatMap(({ card, isUnsure }) =>
          card ? `${card.name}${isUnsure ? '?' : ''}` : [],
        );
      // `Ramp` shows that this list has headings, so Fog above the first group is taken for one as
      // well, although a card has that name.
      expect(await listed(`Fog\n${named}`)).toEqual(['Opt', 'Shock']);
      // Without another heading Fog may well be a card. It is kept, but marked as unsure.
      expect(await listed('Fog\n1 Opt\n1 Shock')).toEqual(['Fog?', 'Opt', 'Shock']);
      // The same list as for Fog, but here the name above it is kept as a card.
      expect(await listed(`Krenko, Mob Boss\n${named}`)).toContain('Krenko, Mob Boss');
    });

    it('gives a remark about all copies to those that say nothing else', async () => {
      const { lines } = await importer.parse('1 Opt\n1 Fog (LP)\n\nEverything NM, English');
      // Fog has a condition of its own and keeps it, but takes the language, which its line
      // doesn't name. The remark itself yields no details.
      expect(lines.flatMap(({ parsed }) => parsed?.details ?? [])).toEqual([
        { finish: 'nonfoil', condition: 'near mint', language: 'en' },
        { finish: 'nonfoil', condition: 'slightly played', language: 'en' },
      ]);
    });

    it('takes a star beside some cards for foil, and the look that a line names', async () => {
      const stars = await outcomes('1 Opt (M10) 65 ★', '2 Opt (M10) 66 ★', '1 Fire (APC)');
      // The star stands on two of three lines, so it says something about those cards, and the
      // warning tells how it was read.
      expect(stars[1]).toBe("2 Opt m10 66 foil Taken for foil: '★'");
      const bullets = ['Commander', '* 1 Krenko, Mob Boss', 'Spells', '* 1 Opt', '* 1 Fire *'];
      // The star at the start of a line is a bullet, as on the other cards of the list. Only the
      // one behind Fire sets that card apart.
      expect((await outcomes(...bullets)).slice(-2)).toEqual([
        '1 Opt m10 65',
        "1 Fire // Ice apc 128 foil Taken for foil: '*'",
      ]);
      // Both printings of Opt are in M10; the frame effect of number 66 is what the words choose.
      expect(await outcomes('1 Opt (M10) Extended Art')).toEqual(['1 Opt m10 66']);
      const [, row] = await outcomes('qty,name,set,version', '1,Opt,M10,Extended Art');
      expect(row).toBe('1 Opt m10 66');
    });

    // `Mana (2)` stands above two cards and `Fog (1)` above one. Because the number fits, even the
    // name of a real card is read as a heading there.
    it('takes a name that counts the cards below it for a heading', async () => {
      const { lines } = await importer.parse('Mana (2)\n1 Opt\n1 Fire\n\nFog (1)\n1 Fog');
      expect(lines.flatMap(({ card, text }) => (card ? text : []))).toEqual([
        '1 Opt',
        '1 Fire',
        '1 Fog',
      ]);
    });

    it('stops asking for single names in a text that is no list', async () => {
      const find = vi.spyOn(search, 'requireAllCards');
      const result = await importer.parse([...'abcdefghij'].map((one) => `word ${one}`).join('\n'));
      expect([result.type, result.failures.length]).toEqual(['unknown', 10]);
      // All ten names are reported as failures, but the searches limited to one result must end at
      // 12 instead of growing with the text.
      expect(find.mock.calls.filter(([options]) => options?.limit === 1)).toHaveLength(6 * 2);
    });

    it('finds the cards of a long list without sending all its names at once', async () => {
      const find = vi.spyOn(search, 'requireAllCards');
      // Spells the number with letters, so 12 gives `bc`. The 600 names are all different and hold
      // no digits that could be read as a count or a collector number.
      const name = (number: number) =>
        [...`${number}`].map((digit) => 'abcdefghij'[+digit]).join('');
      const unknown = Array.from({ length: 600 }, (_, number) => `1 x${name(number)}`);
      expect((await outcomes(...unknown, '1 Opt (M10) 66', '1 Fire (APC) 128')).slice(-2)).toEqual([
        '1 Opt m10 66',
        '1 Fire // Ice apc 128',
      ]);
      // The names in one request are separated by commas, so counting the pieces gives the size of
      // each request.
      const sent = find.mock.calls.map(([options]) => `${options?.['~:^name']}`.split(','));
      expect(Math.max(...sent.map(({ length }) => length))).toBeLessThan(300);
    });
  });

  describe('with a deck file', () => {
    // Builds a file with a byte order mark in front, as some programs write it. Every entry has
    // two copies.
    const dek = (...entries: [id: number, name: string, sideboard?: boolean][]) =>
      `\ufeff<?xml version="1.0"?><Deck>${entries
        .map(
          ([id, name, sb = false]) =>
            `<Cards CatID="${id}" Quantity="2" Sideboard="${sb}" Name="${name}"/>`,
        )
        .join('')}</Deck>`;

    it('goes by catalogue number, else by name, and only the chosen printing sets the finish', async () => {
      // Keeps output to the console during parsing out of the test report.
      vi.spyOn(console, 'log').mockImplementation(() => undefined);
      // 10 and 11 are the nonfoil and the foil number of one Bolt, so they decide the finish, and
      // the name `x` isn't needed. 99 belongs to no card, so there the name is tried, and `Void`
      // isn't one either.
      expect(await outcomes(dek([10, 'x'], [11, 'x', true], [99, 'Void']))).toEqual([
        '2 Bolt m10 146',
        '2 Bolt m10 146 foil sb',
        '-',
      ]);
      // Paper comes first in searches, but the digital Shock is the one expected here. The paper
      // one exists in foil only, and no remark about a changed finish may be left over from it.
      expect(await outcomes(dek([99, 'Shock'], [98, 'Fable of the Mirror-Breaker']))).toEqual([
        `2 Shock web 1 ${NAME_ONLY}`,
        `2 ${FABLE} neo 141 ${NAME_ONLY}`,
      ]);
      // The file has curly quotes where the catalogue has straight ones.
      expect(await outcomes(dek([99, 'Kongming, “Sleeping Dragon”']))).toEqual([
        `2 ${KONGMING} ptk 9 ${NAME_ONLY}`,
      ]);
      expect(await importer.parse(dek([99, 'Void']))).toMatchObject({ type: 'dek', cards: [] });
    });
  });

  describe('with a table', () => {
    it('reads labels before it searches, and does not take the header for a card', async () => {
      const result = await importer.parse(
        'Set,Name,Qty\nSet M10,Opt,3\nM10,Bolt (old),x\nSet APC,Fire,1',
      );
      // Columns are counted from 0, and -1 stands for a column that the table lacks. `Set M10`
      // looks like a code with a word before it, but the column is kept as one of set names.
      expect(result.config.csv).toMatchObject({ set_name: 0, name: 1, quantity: 2, set_code: -1 });
      // A count of `x` can't be read as a number and gives one copy.
      expect(result.lines.map(outcome)).toEqual([
        '-',
        '3 Opt m10 65',
        '1 Bolt m10 146',
        '1 Fire // Ice apc 128',
      ]);
    });

    it('finds the columns of a file without a header', async () => {
      // The cells alone must tell what each column holds. `yes`, `no` and `n` mark the foils, and
      // Bolt from `new` becomes foil in spite of its `no`, because it exists in no other finish.
      expect(await outcomes('4x;Opt;M10;#66;yes', '1;Bolt;NEW;7;no', '2;Opt;M10;65;n')).toEqual([
        '4 Opt m10 66 foil',
        expect.stringMatching(/^1 Bolt new 7 foil Printing does not exist/),
        '2 Opt m10 65',
      ]);
    });

    it('accounts for every row', async () => {
      const lines = await outcomes(
        '"sep=|"\r',
        'count|card|set_code|set name|number|etched|side|id\r',
        `1|Wrong|||||0|${CARDS[3]?.id}\r`,
        '1| "Opt" |zzz||500|1|2\r',
        '1|Opt|zzz||1||no',
        '1|Opt|||66',
        '1|Firework|m10||1',
        '1||m10||1',
        '|||',
        'stray',
      );
      // The line that names the delimiter gives no result, so ten lines of text give nine. The
      // first row is found by its id although its name is wrong. A row without cells and one with
      // a single cell each keep their place with a remark, so that results can still be matched to
      // rows.
      expect(lines).toEqual([
        '-',
        '1 Opt m10 66',
        '1 Opt m10 65 etched sb',
        "1 Opt m10 66 No exact match found. Using: 'Set M10 (m10)'",
        "1 Opt m10 66 No set was provided. Using: 'Set M10 (m10)'",
        '-',
        '-',
        '- Ignored empty line.',
        '- Improper formatting: Not enough columns.',
      ]);
    });

    it.each([
      [['Quantity', 'Name', 'Set Code', 'Finish'], true],
      [['Qty', 'Name'], true],
      [['1', 'Card', 'Set M10'], false],
      [['Spellseeker', 'Foil', 'English'], false],
    ])('takes %j for a header: %s', (text, isHeader) => {
      // The check goes by the cells alone, as it gets no other lines to compare with. A set name
      // or a language among the cells must not make a row a header.
      expect(importer.isLineIgnored({ text })).toBe(isHeader);
    });

    // A case holds a header, one row and the results expected for it. There are two results where
    // the row counts copies of two finishes or two zones: `2,1,Bolt` gives 2 nonfoil and 1 foil. A
    // total beside such counts isn't added to them, and an empty cell for owned copies means 0,
    // whereas a table without counts gives 1.
    it.each([
      ['name,year,mana value,want', 'Opt,2009,1,4', '4 Opt m10 65'],
      ['name,want,have', 'Opt,4,2', '2 Opt m10 65'],
      ['have,name,quantity', '3,Opt,2', '2 Opt m10 65'],
      ['Name;Anzahl', 'Opt;3', '3 Opt m10 65'],
      ['Reg Qty,Foil Qty,Name', '2,1,Bolt', '2 Bolt m10 146', '1 Bolt m10 146 foil'],
      ['Name,Quantity,Foil', 'Bolt,0,2', '2 Bolt m10 146 foil'],
      ['Name,Main,Side', 'Opt,3,1', '3 Opt m10 65', '1 Opt m10 65 sb'],
      ['Name,Qty,Main,Side', 'Opt,4,3,1', '3 Opt m10 65', '1 Opt m10 65 sb'],
      ['Name,Regular,Foil', 'Bolt,3,1', '3 Bolt m10 146', '1 Bolt m10 146 foil'],
      ['Name,Count,Etched', 'Opt,1,2', '1 Opt m10 65', '2 Opt m10 65 etched'],
      ['Name,How many,Set', 'Bolt (Foil),3,Set M10 (M10)', '3 Bolt m10 146 foil'],
      ['name,set,foil', 'Bolt,M10,X', '1 Bolt m10 146 foil'],
      ['name,set,printing', 'Bolt,M10,Foil', '1 Bolt m10 146 foil'],
      ['name,printing,foil', 'Bolt,M10,', '1 Bolt m10 146'],
      ['name,set,condition', 'Bolt,M10,Near Mint Foil', '1 Bolt m10 146 foil'],
      ['name,board', 'Opt,sideboard', '1 Opt m10 65 sb'],
      ['name,section', 'Opt,maybeboard', '1 Opt m10 65 maybe'],
      ['name,main/side', 'Opt,S', '1 Opt m10 65 sb'],
      ['name,maybeboard', 'Opt,true', '1 Opt m10 65 maybe'],
      ['name,set', 'Goblin Token,TOK', '1 Goblin tok 1'],
      ['#,name,set', '4,Opt,M10', '4 Opt m10 65'],
      ['name,#,set', 'Opt,66,M10', '1 Opt m10 66'],
      ['name,quantity,foils', 'Bolt,0,2', '2 Bolt m10 146 foil'],
      ['name,set,extras', 'Bolt,M10,Foil', '1 Bolt m10 146 foil'],
      ['name,bereich', 'Opt,Sideboard', '1 Opt m10 65 sb'],
      ['name,title,set', 'Opt,,M10', '1 Opt m10 65'],
      ['Deutscher Name;Englischer Name;Stk.', 'Blitz;Bolt;2', '2 Bolt m10 146'],
      ['Edição (Sigla),Edição (EN),Card (EN),Quantidade', 'M10,x,Opt,4', '4 Opt m10 65'],
      ['Kort;Sæt;Pcs', 'Opt;M10;3', '3 Opt m10 65'],
      ['Name,Card #', 'Opt,66', '1 Opt m10 66'],
      ['Name,Owned,Foil Owned', 'Bolt,1,1', '1 Bolt m10 146', '1 Bolt m10 146 foil'],
      ['Name,Count (main),Count (side)', 'Opt,3,1', '3 Opt m10 65', '1 Opt m10 65 sb'],
      ['Name,Owned', 'Opt,', '0 Opt m10 65'],
      ['Name,# owned', 'Opt,', '0 Opt m10 65'],
      ['Name,Number owned', 'Opt,3', '3 Opt m10 65'],
      ['Name,Number of cards', 'Opt,3', '3 Opt m10 65'],
      ['Name,Non-Foil,Foil', 'Bolt,2,1', '2 Bolt m10 146', '1 Bolt m10 146 foil'],
      ['name,isFoil', 'Bolt,yes', '1 Bolt m10 146 foil'],
      ['Name,Owned,Missing,Total', 'Opt,1,3,4', '1 Opt m10 65'],
      ['Name,# Normal,# Foil', 'Bolt,2,1', '2 Bolt m10 146', '1 Bolt m10 146 foil'],
      ['Name,Set,Foil Type', 'Bolt,M10,Surge Foil', '1 Bolt m10 146 foil'],
      ['Qty,Description,Set', '2,Opt,M10', '2 Opt m10 65'],
      ['Nombre;Nº copias;Foil', 'Bolt;2;VERDADERO', '2 Bolt m10 146 foil'],
      ['Q.tà;Nome;N.', '5;Opt;66', '5 Opt m10 66'],
      ['Kartentyp;Karte;Kartenanzahl', 'Order;Opt;3', '3 Opt m10 65'],
      ['Card;✓;Ejemplares', 'Opt;✓;3', '3 Opt m10 65'],
      ['Card,Normal,Foil', 'Bolt,x,x', '1 Bolt m10 146', '1 Bolt m10 146 foil'],
      ['Nimi;Setti;Foil', 'Bolt;M10;TOSI', '1 Bolt m10 146 foil'],
      ['Nom;Set;Finition', 'Bolt;M10;Brillante', '1 Bolt m10 146 foil'],
      ['Name,Set,Foil', 'Bolt,M10,Normal', '1 Bolt m10 146'],
      ['Name,Set,Foil', 'Bolt,M10,Oo', "1 Bolt m10 146 Ignored unknown finish: 'Oo'"],
    ])('reads a table headed %j', async (header, row, ...found) => {
      const lines = await outcomes(header, row);
      // Remarks about a printing chosen in place of an exact one are cut off, since most rows name
      // no set. Other remarks, like that on an unknown finish, stay and are compared.
      const plain = lines.map((line) => line.replace(/ (No exact|Printing does).*/, ''));
      expect(plain).toEqual(['-', ...found]);
    });

    it('knows columns by their cells where it knows no heading', async () => {
      const rows = [
        ['1', 'Opt', 'Set M10', '66', '○', '3'],
        ['4', 'Fire', 'Apocalypse (APC)', '128', '', '1'],
        ['1', 'Settle the Score', 'Set DOM 2018', '103', '', '2'],
        ['1', 'Arwen Undomiel', 'LTR', '194', '○', '3'],
        ['2', 'Nicol, the Elder', 'Set LEG', '1', '', '2'],
      ];
      const found = [
        '1 Opt m10 66 foil',
        '4 Fire // Ice apc 128',
        '1 Settle the Score dom 103',
        '1 Arwen Undómiel ltr 194 foil',
        '2 Nicol, the Elder leg 1',
      ];
      // Vietnamese; the last column is that of boxes.
      const header = ['Bản', 'Lá bài', 'Bộ', 'Mã', 'Foil', 'Hộp'];
      // The second order puts the boxes first and the copies last. Both columns hold small
      // numbers, so a reader that went by position would take the wrong one.
      for (const order of [
        [0, 1, 2, 3, 4, 5],
        [5, 3, 1, 4, 2, 0],
      ]) {
        const table = [header, ...rows].map((row) => order.map((at) => row[at]).join(';'));
        expect((await outcomes(...table)).slice(1)).toEqual(found);
      }
    });

    // A cell can depend on those in the other rows. An empty count gives 0 beside a 1, but 1
    // beside a 3. The letter E marks the foil in a column shared with H, and the ordinary card in
    // one shared with K.
    it.each([
      ['Qty,Name', ['1,Opt', ',Fire'], ['1 Opt m10 65', '0 Fire // Ice apc 128']],
      ['Qty,Name', ['3,Opt', ',Fire'], ['3 Opt m10 65', '1 Fire // Ice apc 128']],
      [
        'Qty,Name',
        ['3 foil,Fire', '3 (1 foil),Fire'],
        ['3 Fire // Ice apc 128 foil', FIRE_IN_DOUBT],
      ],
      [
        'Name,NF,F',
        ['Fire,2,0', 'Fire,0,1'],
        ['2 Fire // Ice apc 128', '1 Fire // Ice apc 128 foil'],
      ],
      ['Name,Set,Foil', ['Fire,APC,H', 'Fog,LEA,E', 'Fog,4ED,H'], FOG_FOIL],
      ['Name,Set,Foili', ['Fire,APC,E', 'Fog,LEA,K', 'Fog,4ED,E'], FOG_FOIL],
      [
        'Qty,Name,Version',
        ['1,Fire,Foil', '1,Fire,Showcase'],
        ['1 Fire // Ice apc 128 foil', '1 Fire // Ice apc 128'],
      ],
      ['Qty,Name', ['1,Fog [Alpha]', '1,Fog (4th Edition)'], ['1 Fog lea 1', '1 Fog 4ed 1']],
    ])('reads the cells below %j: %j', async (header, rows, found) => {
      const lines = (await outcomes(header, ...rows)).slice(1);
      // The shortest match ends at the set code in brackets, so a remark that follows it, such as
      // the request to check the copies, is still compared.
      expect(lines.map((line) => line.replace(/ No exact.*?\(\w+\)'/, ''))).toEqual(found);
    });

    // One row can yield several entries: `Opt;1;2` under two conditions gives one copy near mint
    // and two heavily played. Where the text doesn't say what a number counts, the copies are kept
    // and end in a question mark. The cards of a second list beside the first follow after all
    // those of the first.
    it.each([
      [['Name;NM;HP', 'Opt;1;2', 'Fog;2;'], '1 Opt NM, 2 Opt HP, 2 Fog NM'],
      [['Name;DE;JP', 'Opt;1;', 'Fog;;3'], '1 Opt de, 3 Fog jp'],
      [['Name;Stock', 'Opt;1 NM, 1 HP', 'Fog;2 NM'], '1 Opt NM, 1 Opt HP, 2 Fog NM'],
      [['Karte;Zahl', 'Opt;2', 'Fog;3', 'Plow;2', 'Fire;3'], '2 Opt, 3 Fog, 2 Plow, 3 Fire // Ice'],
      [['Karta;Ile', 'Opt;4 szt.', 'Fog;2 szt.'], '4 Opt, 2 Fog'],
      // What the second number counts isn't said.
      [['Karta;Talia;Obok', 'Opt;4;0', 'Fog;2;3'], '4 Opt, 2 Fog, 3 Fog ?'],
      [['Karta;Ile', 'Opt;3+1', 'Fog;2+0'], '3 Opt, 1 Opt ?, 2 Fog'],
      [['Qty;Name;Talia', '4;Opt;aa', '2;Fog;aa', '1;Plow;bb'], '4 Opt, 2 Fog, 1 Plow ?'],
      [['Qty;Card;;Qty;Card', '4;Opt;;1;Fog', '2;Plow;;;'], '4 Opt, 2 Plow, 1 Fog'],
    ])('accounts for all copies in %j', async (rows, found) => {
      const { lines } = await importer.parse(rows.join('\n'));
      const short = new Map([
        ['near mint', 'NM'],
        ['heavily played', 'HP'],
      ]);
      // `outcome` shows neither condition nor language, so the results are described anew here.
      // Empty parts are dropped, and lines without a card give nothing.
      const copies = lines.flatMap(({ card, parsed, isUnsure }) => {
        const { condition = '', language } = parsed?.details ?? {};
        const parts = [card?.quantity, card?.name, short.get(condition), language, isUnsure && '?'];
        return card ? parts.filter(Boolean).join(' ') : [];
      });
      expect(copies.join(', ')).toBe(found);
    });

    it('reads what was paid and when under any words for it', async () => {
      // The row is the same each time, so only the words of the header can tell the date, the name
      // and the price apart. The last header has one column more than the row.
      for (const header of [
        'Date of purchase;Name;Price Acquired',
        'Bought;Name;Paid',
        "Data d'acquisto;Nome;Prezzo di acquisto",
        'Kaufdatum;Karte;EK/Stk',
        'Order Date;Item;Unit Price;Order #',
      ]) {
        const { lines } = await importer.parse(`${header}\n2024-03-02;Opt;$3.20`);
        const added = new Date('2024-03-02');
        expect(lines[1]?.parsed?.details).toMatchObject({ added, priceAcquired: 3.2 });
      }
    });

    it('chooses the delimiter by several lines', async () => {
      // The first line also holds a comma inside quotes and the last one outside them, yet three
      // lines must give three results.
      expect(await outcomes('"Ach! Hans, Run!";2', 'Opt;3', 'Goblin, old;1')).toHaveLength(3);
      // One line has a comma, but all three have a semicolon. Split at commas, the count behind
      // Opt would be lost.
      expect((await outcomes('Kongming, x;2', 'Opt;3', 'Shock;1'))[1]).toMatch(/^3 Opt/);
    });

    it('splits neither names nor prices at their commas', async () => {
      const found = ['2 Nicol, the Elder leg 1', '3 Opt m10 65'];
      // The comma separates cells here and also stands in a name or a price: `Nicol, the Elder, 2,
      // €0,45` has three cells, not five.
      const lists = [
        ['2,Nicol, the Elder', '3,Opt'],
        ['Name, Count, Price', 'Nicol, the Elder, 2, €0,45', 'Opt, 3, 1,20 €'],
        ['2x Nicol, the Elder - English - 0,45 EUR', '3x Opt - English - 12,00 EUR'],
      ];
      for (const list of lists) {
        const lines = (await outcomes(...list)).slice(-2);
        expect(lines.map((line) => line.replace(/ No exact.*/, ''))).toEqual(found);
      }
    });

    it('takes the cards that a checklist does not mark as owned for wishes', async () => {
      for (const [header, owned, lacked] of [
        ['No.,Name,Owned', 'TRUE', 'FALSE'],
        ['No.,Name,Have it', 'x', ''],
        ['No.,Name,Missing', '', 'x'],
      ]) {
        const { lines } = await importer.parse(`${header}\n65,Opt,${owned}\n7,Bolt,${lacked}`);
        // A column for missing cards works the other way round: there the mark `x` makes the wish,
        // and the empty cell the owned card.
        expect(lines.slice(1).map(({ isWish }) => !!isWish)).toEqual([false, true]);
      }
    });

    it.each([
      [
        'Folder Name,Quantity,Trade Quantity,Card Name,Set Code,Set Name,Card Number,Printing,Price Bought',
        ',1,0,Opt,M10,,#65,Foil,0.00',
        'Dragon Shield',
        '1 Opt m10 65',
      ],
      ['Reg Qty,Foil Qty,Name,Set,Set Code', '0,2,Bolt,,M10', 'EchoMTG', '2 Bolt m10 146 foil'],
      [
        'Quantity,Name,Simple Name,Set,Card Number,Set Code,Printing',
        '1,Opt - X,Opt,,65,M10,Normal',
        'TCGplayer',
        '1 Opt m10 65',
      ],
      [
        'extras,language,name,quantity,scryfall_id',
        `foil,en,Bolt,2,${CARDS[1]?.id}`,
        'Helvault',
        '2 Bolt m10 146 foil',
      ],
    ])('reads %j with a note of where it is from', async (header, row, source, found) => {
      const { lines } = await importer.parse(`${header}\n${row}`);
      expect(lines[0]?.warning).toContain(source);
      // Only the last result is compared, because the note and the header come before it.
      expect(
        lines
          .map(outcome)
          .at(-1)
          ?.replace(/ Printing does.*/, ''),
      ).toBe(found);
      // An amount of `0.00`, as in the first case, must not be kept as a price that was paid.
      expect(lines[2]?.parsed?.details.priceAcquired).toBeUndefined();
    });

    it.each([
      ['name,sleeved', 'Opt,4', true],
      ['name,sleeved', 'Opt,1', undefined],
      ['name,cmc', 'Opt,4', undefined],
      ['name,sleeved,qty', 'Opt,4,1', undefined],
    ])('says whether the copies under %j are in doubt for %j', async (header, row, isUnsure) => {
      // Four under an unknown heading might be copies, so the user is asked. A 1 changes nothing,
      // `cmc` is known to count no cards, and a column of quantities settles the matter.
      expect((await importer.parse(`${header}\n${row}`)).lines[1]?.isUnsure).toBe(isUnsure);
    });

    it('lets a heading among the rows of a table name the zone of those below', async () => {
      const rows = ['BLUE,,', '2,Opt,M10', 'Sideboard,,', '1,Opt,M10'];
      // `BLUE` is a heading too, but names no zone, so Opt below it stays in the main deck. Each
      // heading gives a result without a card.
      expect(await outcomes('qty,name,set', ...rows)).toEqual([
        '-',
        '-',
        '2 Opt m10 65',
        '-',
        '1 Opt m10 65 sb',
      ]);
    });

    it('tells of a second list beside the first', async () => {
      const { lines } = await importer.parse('2;Opt;1;Bolt\n3;Shock;;');
      // Only the first row has a card in the second pair of columns. The other leaves it empty and
      // isn't in doubt.
      expect(lines.map(({ isUnsure }) => !!isUnsure)).toEqual([true, false]);
      expect(lines[0]?.warning).toContain("Ignored the card beside it: 'Bolt'");
    });

    it('takes no language for a heading, and no yes for a language', async () => {
      // `English` at the end of the first row might be taken for a column label, and Opt would be
      // lost with the header.
      const { lines } = await importer.parse('Opt,Set M10,English\nBolt,Set M10,German');
      expect(lines.map(({ card }) => card?.name)).toEqual(['Opt', 'Bolt']);
      // `ja` is German for yes, but also the code for Japanese, so the cell alone would mislead.
      const { lines: sleeved } = await importer.parse('Karte;Gehüllt\nOpt;ja');
      expect(sleeved[1]?.parsed?.details.language).toBeUndefined();
    });

    it('takes the number of an order or a certificate for no collector number', async () => {
      for (const heading of ['Order #', 'Cert Number']) {
        const [, found] = await outcomes(`name,set,${heading}`, 'Opt,M10,66');
        // M10 has an Opt with number 66, so reading the column as collector numbers would find it
        // without any warning. Number 65 is what name and set alone give.
        expect(found).toBe('1 Opt m10 65');
      }
    });

    it('marks the commander of a table, and warns of a date that it cannot read', async () => {
      const { lines } = await importer.parse(
        'name,commander,acquired,added,currency\nOpt,yes,2,09/10/2020,EUR\nFog,no,,2020/10/09,',
      );
      // Read as month and day or the other way round, `09/10/2020` is a different date, so it is
      // left out with a warning instead of a guess.
      expect(lines[1]).toMatchObject({
        role: 'commander',
        warning: expect.stringContaining("Ignored unknown date: '09/10/2020'"),
      });
    });

    it('tells the sideboard and the foils of an MTGO file', async () => {
      const header =
        'Card Name,Quantity,ID #,Rarity,Set,Collector #,Premium,Sideboarded,Annotation';
      const rows = [
        '"Bolt",4,10,Common,M10,146/249,No,No,0',
        '"Bolt",1,11,Common,M10,146/249,Yes,Yes,0',
      ];
      // The number comes with the size of the set, as in `146/249`, and only the part before the
      // slash is used. The two rows differ in catalogue number, finish and zone, so they stay
      // apart.
      expect(await outcomes(header, ...rows)).toEqual([
        '-',
        '4 Bolt m10 146',
        '1 Bolt m10 146 foil sb',
      ]);
    });

    it("notes another application's file, and tells such lines from problems", async () => {
      const { lines } = await importer.parse(
        'Total Qty,Reg Qty,Foil Qty,Card,Set\n3,2,1,Bolt,Set M10\n1,1,0,Void,Set M10',
      );
      expect(lines[0]?.warning).toContain('"Decked Builder" export file');
      // Three lines of text give five results: the note, the header, two for the 2 + 1 copies of
      // Bolt, and one for Void. The first two count as ignored, while Void, which isn't found,
      // must remain visible as a problem.
      expect(lines.map((line) => !!line.ignore || importer.isLineIgnored(line))).toEqual([
        true,
        true,
        false,
        false,
        false,
      ]);
    });

    it.each([
      ['mvid', 191, '2 Bolt m10 146'],
      ['mtgo id', 10, '2 Bolt m10 146'],
      ['arena id', 500, '2 Opt m10 65'],
    ])('finds rows that give nothing but a %s', async (label, id, found) => {
      // The table has no names at all, so the number has to find the card. An id of 0 stands for
      // none and finds nothing.
      expect(await outcomes(`qty,${label}`, `2,${id}`, '2,0')).toEqual(['-', found, '-']);
    });

    it('stores prices in dollars, at the current rates', async () => {
      const rates = { USD: 1, EUR: 0.8, JPY: 128 };
      await TestBed.inject(CurrencyService).saveConfig({ ...DEFAULT_CURRENCY_CONFIG, rates });
      const { lines } = await importer.parse(
        'qty,name,purchase price,sell price,condition\n1,Opt,€10,¥1000,NM\n1,Opt,free,2,Near Mint',
      );
      // A rate tells how much one dollar buys, so amounts are divided by it: 10 / 0.8 = 12.5 and
      // 1000 / 128 = 7.8125. `free` is no amount and is left out, and the bare 2 is taken for
      // dollars, as no other currency was given.
      expect(lines.slice(1).map(({ parsed }) => parsed?.details)).toEqual([
        { finish: 'nonfoil', priceAcquired: 12.5, priceSale: 7.8125, condition: 'near mint' },
        { finish: 'nonfoil', priceSale: 2, condition: 'near mint' },
      ]);
      const details = importer.getDetailsFromRow(
        ['4'],
        { priceSale: 0 },
        { defaultCurrencyCode: 'EUR' },
      );
      // No rates are passed here, so the saved one applies: 4 / 0.8 = 5.
      expect(details.priceSale).toBe(5);
    });

    it("takes a bare price for one in the user's currency, but not in our own files", async () => {
      const currency = {
        defaultCurrencyCode: 'EUR',
        defaultCurrencyConfig: { rates: { EUR: 0.8 } },
      };
      const pricesOf = async (text: string) =>
        (await importer.parse(text, currency)).lines.flatMap(
          ({ parsed }) => parsed?.details.priceAcquired ?? [],
        );
      const [card] = await firstValueFrom(search.getAllCardsById([CARDS[2]!.id]));
      // A third can't be written with two decimals, so the amount comes back equal only if the
      // export writes all its digits.
      const entry = { ...card!, quantity: 1, details: { priceAcquired: 10 / 3 } };
      const own = await TestBed.inject(CardListExporter).convertToCSV([entry]);
      expect(own).toContain('$3.33');
      expect(await pricesOf(own)).toEqual([10 / 3]);
      // Without the dollar signs the header alone shows that the file is ours. Otherwise the
      // amount would be divided by 0.8.
      expect(await pricesOf(own.replaceAll('$', ''))).toEqual([10 / 3]);
      // In a file from elsewhere the bare 10 is taken for euros, and 10 / 0.8 = 12.5. A currency
      // in the heading goes before that of the user, as the next case shows.
      expect(await pricesOf('Name,Purchase price\nOpt,10')).toEqual([12.5]);
      expect(await pricesOf('Name,Purchase price (USD)\nOpt,10')).toEqual([10]);
    });

    it('notes a price that it has no rate for, rather than take it for dollars', () => {
      const details = importer.getDetailsFromRow(
        ['10,50 €', '$3', 'A gift'],
        { priceAcquired: 0, priceSale: 1, notes: 2 },
        { defaultCurrencyConfig: DEFAULT_CURRENCY_CONFIG },
      );
      // The amount isn't lost: it is added to the notes on a line of its own, with its currency,
      // while `priceAcquired` stays out of the details.
      const notes = 'A gift\nPrice acquired: 10.5 EUR';
      expect(details).toEqual({ finish: 'nonfoil', priceSale: 3, notes });
    });

    it('reads back what the exporter writes, with the commander and the companion once', async () => {
      const cards = await firstValueFrom(search.getAllCardsById(CARDS.map(({ id }) => id)));
      // The quantity follows from the index, so each entry has its own: `CARDS[8]` has 9 copies.
      const entry = (index: number, zone: string, details: CardListCard['details']) => ({
        ...cards.find(({ id }) => id === CARDS[index]?.id)!,
        quantity: index + 1,
        zone,
        details,
      });
      const entries = [
        entry(8, 'main', {
          finish: 'nonfoil',
          notes: 'From "Ada",\n\nwith love,',
          tags: ['a', 'b c'],
        }),
        entry(1, 'main', { finish: 'foil', added: new Date('2024-03-09'), priceAcquired: 1234.5 }),
        entry(2, 'sb', { finish: 'etched', signing: 'Ada, "A."', condition: 'mint', priceSale: 0 }),
        entry(3, 'main', { finish: 'nonfoil', language: 'de', alteration: 'one\ntwo' }),
        entry(5, 'main', { finish: 'nonfoil', notes: '=1+1', tags: ['-a', '+b'], signing: "'@c" }),
      ];
      // Goblin and the first Opt already stand among the entries above and must not be counted
      // twice. `Fire // Ice` stands only here, so its 5 copies come back as a card of the main
      // deck, with straight quotes in its note.
      const command = [
        entry(8, 'command', {}),
        entry(4, 'command', { finish: 'nonfoil', notes: '“x”, y' }),
        entry(2, 'command', {}),
      ];
      const text = await TestBed.inject(CardListExporter).convertToCSV([...entries, ...command], {
        formatPriceFn: () => '1,50 €',
        getCustomColumnsFn: (card) => [{ key: 'zone', value: card?.zone }],
      });

      const { lines } = await importer.parse(text);
      expect(
        lines.flatMap(({ card, parsed }) =>
          card ? [[card.id, card.quantity, parsed?.zone, parsed?.details]] : [],
        ),
      ).toEqual([
        ...entries.map(({ id, quantity, zone, details }) => [id, quantity, zone, details]),
        [CARDS[4]?.id, 5, 'main', { finish: 'nonfoil', notes: '"x", y' }],
      ]);
      expect(text).toContain(`"'=1+1","'-a,+b"`);
      // Behind the header and the five entries, index 6 is the second row for Goblin, which only
      // tells the role.
      expect(lines[6]).toMatchObject({ ignore: true });
      const roles = lines.flatMap(({ role, card }) => (role ? [[role, card?.id]] : []));
      // The role goes to the line that keeps the card. For the Opt in the sideboard that role is
      // companion, not commander.
      expect(roles).toEqual([
        ['commander', CARDS[8]?.id],
        ['companion', CARDS[2]?.id],
        ['commander', CARDS[4]?.id],
      ]);
    });

    it('reads back a checklist, whatever the currency of its prices', async () => {
      const cards = await firstValueFrom(search.getAllCardsById(CARDS.map(({ id }) => id)));
      const entries = cards.map((card) => ({ ...card, quantity: 2 }));
      // The price holds a comma, which must not make the checklist look like a table.
      const options = { formatPriceFn: () => '1,50 €' };
      const text = await TestBed.inject(CardListExporter).convertToChecklist(entries, options);
      const { lines } = await importer.parse(text.trim());
      const printingOf = (card?: Card) => [card?.name, card?.set_code];
      // The heading of the checklist gives no result, so lines and cards match one for one.
      expect(lines.map(({ card }) => printingOf(card))).toEqual(cards.map(printingOf));
      expect(lines.filter(({ warning }) => warning)).toEqual([]);
    });

    it('goes on to the text when the reader fails', async () => {
      const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
      // Takes the place of the reader for tables and fails at once. The failure is logged, and the
      // input is read as a text instead of being lost.
      const createConverter = () => ({ fromString: () => Promise.reject(new Error('broken')) });
      expect((await importer.parse('1 Opt', { createConverter })).type).toBe('text');
      expect(log).toHaveBeenCalledWith('Failed to parse CSV file.', expect.any(Error));
    });
  });

  it('finds names with double quotes, and lets no name add a condition', async () => {
    // The last two hold pieces of query syntax around the name of a real card. They must be looked
    // up as plain text and so find nothing, although Opt exists.
    const names = [KONGMING, '"Ach! Hans, Run!"', 'Void","Opt', 'Void" || name="Opt'];
    const cells = names.map((name) => `1,"${name.replaceAll('"', '""')}"`);
    const expected = [KONGMING, '"Ach! Hans, Run!"', undefined, undefined];
    const put = vi.spyOn(TestBed.inject(CardPopulater), 'put');

    const text = await importer.parseText(names.map((name) => `1 ${name}`).join('\n'));
    const table = await importer.parseCSV(['qty,name', ...cells].join('\n'));
    expect(text.lines.map(({ card }) => card?.name)).toEqual(expected);
    expect(table.lines.slice(1).map(({ card }) => card?.name)).toEqual(expected);
    // `flat(2)` goes from the calls over their arguments to the single cards. An Opt here would
    // mean that a part of one of the last names had been searched for on its own.
    expect(put.mock.calls.flat(2).filter((card) => !expected.includes(card?.name))).toEqual([]);
    expect((await importer.getCard(KONGMING.toUpperCase())).doc?.name).toBe(KONGMING);
  });

  it('finds names as other programs spell them', async () => {
    // The single slash has two meanings: in `Fire/Ice` it parts two halves, while in `Choco/Mog`
    // it belongs to the name. The doubled name must lead to the playable card in `grn` and not to
    // the art card in `agrn`.
    const names = ['arwen undomiel', 'Fire/Ice', 'Steam Vents // Steam Vents', 'Summon: Choco/Mog'];
    const expected = ['ltr', 'apc', 'grn', 'fin'];
    const setsOf = async (...lines: string[]) =>
      (await importer.parse(lines.join('\n'))).lines.flatMap(({ card }) => card?.set_code ?? []);
    expect(await setsOf(...names.map((name) => `1 ${name}`))).toEqual(expected);
    expect(await setsOf('qty,name', ...names.map((name) => `1,${name}`))).toEqual(expected);
    expect(await setsOf('<Deck><Cards CatID="1" Name="Arwen Undomiel"/></Deck>')).toEqual(['ltr']);
  });

  it('takes an art card only where its printing is named, and names a card that differs', async () => {
    const art = 'Steam Vents // Steam Vents';
    // The art card needs both its doubled name and its set. With the plain name, set and number
    // aren't enough, and the playable card is used with a warning.
    expect(await outcomes(`1 ${art} (AGRN) 5`, '1 Steam Vents (AGRN) 5', '1 Meteor')).toEqual([
      `1 ${art} agrn 5`,
      `1 Steam Vents grn 257 ${NAME_ONLY}`,
      `1 Delayed Blast Meteor clb 676 ${NAME_ONLY} Found: 'Delayed Blast Meteor'`,
    ]);
    // An unknown set doesn't name a printing, so even the doubled name leads to the playable card
    // there.
    expect(await outcomes('qty,name,code', `1,${art},agrn`, `1,${art},zzz`)).toEqual([
      '-',
      `1 ${art} agrn 5`,
      "1 Steam Vents grn 257 No exact match found. Using: 'Set GRN (grn)'",
    ]);
  });

  it("translates other programs' details, and warns of a condition that it drops", async () => {
    const { lines } = await importer.parse(
      [
        'qty,name,code,foil,condition,language,altered,signed',
        '1,Opt,m10,etched,near_mint,zh_CN,False,True',
        '1,Bolt,m10,,worn,English,yes,by Ada',
        '1,Bolt,m10,,,Klingon,,no',
        '1,Opt,m10,,,,0,1',
      ].join('\n'),
    );
    // A plain yes becomes the word `signed` or `altered`, other text is kept, and a no leaves the
    // field out. An unknown language is kept as it was written, but an unknown condition isn't.
    expect(lines.slice(1).map(({ parsed }) => parsed?.details)).toEqual([
      { finish: 'etched', condition: 'near mint', language: 'zhs', signing: 'signed' },
      { finish: 'nonfoil', language: 'en', alteration: 'altered', signing: 'by Ada' },
      { finish: 'nonfoil', language: 'Klingon' },
      { finish: 'nonfoil', signing: 'signed' },
    ]);
    expect(lines[2]?.warning).toBe("Ignored unknown condition: 'worn'");
  });

  it('repeats a failed request, halves a refused one, and fails when nothing helps', async () => {
    const failure = (status: number) => throwError(() => new HttpErrorResponse({ status }));
    const real = search.requireAllCards.bind(search);
    // The first two calls fail for a passing reason and are repeated. After that, each request
    // with Poison in it is refused, so it has to be split until only that name is left out.
    const find = vi
      .spyOn(search, 'requireAllCards')
      .mockImplementation((options) =>
        JSON.stringify(options).includes('Poison') ? failure(400) : real(options),
      )
      .mockReturnValueOnce(failure(0))
      .mockReturnValueOnce(failure(503));
    const { cards } = await importer.parse('qty,name\n1,Opt\n1,Poison\n1,Bolt');
    expect(cards.map(({ name }) => name)).toEqual(['Opt', 'Bolt']);

    find.mockClear().mockReturnValue(failure(0));
    await expect(importer.parse('1 Opt')).rejects.toThrow(ImportLookupError);
    // One attempt and two repeats, then the import fails as a whole instead of reporting Opt as
    // unknown.
    expect(find).toHaveBeenCalledTimes(3);
  });

  it('answers whatever the text', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    // The search finds nothing, so the one right answer to any text is an empty list of cards; an
    // exception or a hang fails the test.
    vi.spyOn(search, 'requireAllCards').mockReturnValue(of([]));
    const telling = fc.constantFrom(
      ...[
        '\n',
        ',',
        '"',
        '4 ',
        '"sep=',
        'qty,name\n',
        '__proto__',
        'constructor',
        '<Deck>',
        '</Deck>',
      ],
      '<Cards Name="a"/>',
    );
    // Mixes random characters with pieces that mean something to the readers, such as delimiters,
    // tags, and names like `constructor` that plain objects already have.
    const pieces = fc.array(fc.oneof(telling, fc.string({ unit: 'binary' })), { size: 'medium' });
    // The fixed seed gives the same 300 texts in every run, so a failure can be repeated.
    await fc.assert(
      fc.property(pieces, async (parts) => {
        expect((await importer.parse(parts.join(''))).cards).toEqual([]);
      }),
      { numRuns: 300, seed: 1 },
    );
  });
});
