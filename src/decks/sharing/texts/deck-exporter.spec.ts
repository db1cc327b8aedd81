/*
 * Tests the ways a deck leaves the app: plain text, the files of other programs, CSV, and the
 * names used in headers, URLs and file names. One small deck serves most cases, built so that each
 * zone, a token, a second printing and a card with two faces show up in the results. Where a
 * format can be read back, the output is parsed again, so that the tests also cover what an
 * importer would make of it.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { buildCard, buildFace, choosePrices } from '#cards/core/testing';
import { AppConstants } from '#core';
import { findMatcher, type PopulatedDeckCard } from '#decks/core';
import { buildDeck, buildPopulatedEntry as entry, startDecks } from '#decks/core/testing';
import { JsonConverter } from '#util';
import { DeckExporter } from './deck-exporter';
import { deckToFileName, deckToHeader, deckToUrl } from './deck-labels';
import { deckToArena } from './deck-to-arena';
import { deckToCockatrice } from './deck-to-cockatrice';
import { deckToMagicWorkstation } from './deck-to-magic-workstation';
import { deckToText, type DeckTextOptions } from './deck-to-text';

const bear = buildCard({ name: 'Bear', mana_cost: '{1}{G}' });
const shock = buildCard({ name: 'Shock', type_line: 'Instant', mana_cost: '{R}' });
/**
 * Shares its name with the other Shock but not its printing, so the two merge into "4 Shock"
 * unless versions are written.
 */
const oldShock = { ...shock, id: 'old', set_code: 'm10', collector_number: '146' };
const fireIce = buildCard({
  name: 'Fire // Ice',
  card_faces: ['Fire', 'Ice'].map((name) => buildFace({ name, type_line: 'Instant' })),
});
const goblin = buildCard({ name: 'Goblin', layout: 'token', type_line: 'Token Creature' });

/**
 * The main zone lists 3 + 1 + 1 cards beside two tokens, hence "Main (5)" below.
 */
const deck = buildDeck({
  main: [
    entry(shock, 3),
    entry(goblin, 2),
    entry(oldShock, 1, { details: { finish: 'foil' } }),
    entry(bear),
  ],
  sb: [entry(fireIce, 2)],
  command: [entry(bear)],
  maybe: [entry(shock)],
});

describe('deckToText', () => {
  // Deliberately not in the order of the output, which runs from command through main and
  // sideboard to ideas.
  const zones = ['maybe', 'sb', 'main', 'command'] as const;
  it.each<[DeckTextOptions, string]>([
    [{}, 'Main (5)|1 Bear|4 Shock|\nSideboard (2)|2 Fire // Ice|'],
    [
      { zones, omitBackSides: true },
      '\nCommand (1)|1 Bear|Main (5)|1 Bear|4 Shock|\nSideboard (2)|2 Fire|\nIdeas (1)|1 Shock|',
    ],
    [{ zones, omitHeaders: true }, '1 Bear|1 Bear|4 Shock|\n2 Fire // Ice|1 Shock|'],
    [
      { zones: 'main', includeTokens: true, includeVersions: true },
      'Main (5)|1 Bear (TST) 1 |1 Shock (M10) 146 F|3 Shock (TST) 1 |\nTokens & Other (2)|2 Goblin (TST) 1 |',
    ],
  ])('writes the sections for %j', (options, lines) => {
    // In the expected texts "|" stands for the two spaces and the line break that end a line.
    expect(deckToText(deck, options)).toBe(lines.replaceAll('|', '  \n'));
  });

  it('writes every copy once, in lines that the importer reads', async () => {
    // Fits two type sections at once, yet has to be written just once.
    const odd = entry(buildCard({ name: 'Odd' }), 1, { details: { types: 'Instant Sorcery' } });
    const cards = fc.constantFrom<PopulatedDeckCard>(
      entry(bear),
      entry(oldShock),
      entry(fireIce),
      odd,
    );
    // The same card may turn up in several pairs, so merged lines are covered too.
    const zone = fc.array(fc.tuple(cards, fc.integer({ min: 1, max: 30 })), { minLength: 1 });
    await fc.assert(
      fc.property(zone, (pairs) => {
        const main = pairs.map(([card, quantity]) => ({ ...card, quantity }));
        const lines = deckToText({ main }, { omitHeaders: true }).trim().split('\n');
        const read = lines.map((line) => findMatcher(lines)?.parseLine(line));
        // Spreads each line into one name per copy and sorts them, so neither the order nor the
        // merging of lines matters: "2 Bear" equals two lines of "1 Bear".
        const copies = (list: { name?: string; quantity?: unknown }[]) =>
          list.flatMap(({ name, quantity }) => Array(Number(quantity)).fill(name?.trim())).sort();
        // A line that no matcher reads has no quantity, and Array(NaN) throws, which fails the
        // property.
        expect(copies(read.map((match) => match ?? {}))).toEqual(copies(main));
      }),
    );
  });
});

describe('the files of other programs', () => {
  it('gives Arena the fronts, unmerged and without tokens', () => {
    // Both Shock entries keep their own line here, and the command and maybe zones are absent.
    expect(deckToArena(deck)).toBe('Deck\n3 Shock\n1 Shock\n1 Bear\n\nSideboard\n2 Fire');
    expect(deckToArena({ main: [entry(goblin)] })).toBe('Deck');
  });

  it('lets no name add a line to the Magic Workstation file', () => {
    // A line break inside a name would otherwise start a line that reads as a card entry. Each
    // break, even "\r\n", becomes one space.
    const named = { name: 'A\r\n4 Black Lotus', main: [entry(oldShock, 2)], sb: deck.sb };
    expect(deckToMagicWorkstation(named, 'B\nSB:  1 Mox').split('\n').slice(1)).toEqual([
      '// NAME : A 4 Black Lotus',
      '// CREATOR : B SB:  1 Mox',
      '2 [m10] Shock',
      'SB:  2 [tst] Fire // Ice',
      '',
    ]);
    expect(deckToMagicWorkstation({})).not.toContain('undefined');
  });

  it('writes XML that parses back, without the characters that XML forbids', () => {
    // The emoji is a valid surrogate pair and must survive, while the lone surrogate and the null
    // character added to the deck's name must go.
    const name = `"Ach!" <Hans> & Ann's 😀`;
    const xml = deckToCockatrice({
      name: `${name}\0\uD800`,
      main: [entry(buildCard({ name }), 4)],
    });
    expect(JsonConverter.toJson(xml)).toEqual({
      cockatrice_deck: {
        $version: '1',
        deckname: name,
        zone: [{ $name: 'main', card: { $number: '4', $name: name } }, { $name: 'side' }],
      },
    });
  });

  it('names a card with a back by its front in a Cockatrice file, and one with halves by both', () => {
    // The faces are the same in both runs, so the layout alone decides.
    const names = ['transform', 'split'].map((layout) => {
      const xml = deckToCockatrice({ main: [entry({ ...fireIce, layout })] });
      // The leading F passes over the names of the zones.
      return /name="(F[^"]*)"/.exec(xml)?.[1];
    });
    expect(names).toEqual(['Fire', 'Fire // Ice']);
  });

  it('ends each CSV row with its zone, and leaves out ideas and tokens', async () => {
    await startDecks({ signedIn: false });
    await choosePrices();
    const rows = (await TestBed.inject(DeckExporter).deckToCSV(deck)).trim().split('\n');
    // Only the last cell is compared, so commas within earlier cells do no harm. The rows are the
    // header, three main entries, one of the sideboard and one of the command zone.
    expect(rows.map((row) => row.split(',').at(-1)).join(' ')).toBe(
      '"ZONE" main main main sb command',
    );
  });
});

it('names a deck in headers, URLs and files, and keeps its id from becoming a path', () => {
  expect(deckToHeader({ name: ' Burn ', description: 'Fast' })).toBe('Burn: Fast\n\n');
  expect(deckToHeader({ name: ' ' })).toBe('');
  // The encoded slash keeps the id within a single path segment.
  expect(deckToUrl({ id: '../x?' })).toBe(`${AppConstants.APP_URL}/decks/unnamed-deck/..%2Fx%3F`);
  expect(deckToFileName({ name: 'R/G Aggro', id: '../a-1' }, 'txt')).toBe(
    'quivane-r-g-aggro-a-1.txt',
  );
});
