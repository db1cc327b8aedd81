/*
 * Checks the pure rules behind the metagame pages: filtering and sorting archetypes, chart data,
 * deck groups, results and top cards. The cases call the functions directly on small hand-made
 * objects, without Angular's test bed. Casts fill in for fields that a rule does not read, so a
 * rule that starts to read another field may need richer data here.
 */
import { firstValueFrom, of } from 'rxjs';
import type { CardStats } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import type { PopulatedDeck } from '#decks/core';
import type { WinningCard } from '#metagame/components';
import type { MetagameArchetype } from '#metagame/core';
import { ArchetypeColorChartSource } from './archetype/archetype-color-chart-source';
import { ArchetypeCostChartSource } from './archetype/archetype-cost-chart-source';
import { deckGroups } from './archetype/archetype-groups';
import { toArchetypeRows, visibleRows } from './overview/archetype-rows';
import {
  attendanceOf,
  colorStats,
  getRankLevel,
  recentEvents,
  usePlaces,
  withPlaces,
} from './results/result-rules';
import { dominantCards } from './shared/dominant-cards';
import { matchingName, matchingType, mostPlayed } from './top-cards/top-card-rows';

/**
 * One string serves as id, oracle id and name of a card, so the expectations can use names
 * throughout. The same cards stand in the archetype and in its example deck.
 */
function archetype(name: string, cardNames: string[] = [], percentage = 10): MetagameArchetype {
  const cards = cardNames.map((card) => ({
    id: card,
    oracle_id: card,
    name: card,
    quantity: 4,
    percent: 50,
  }));
  const example = { id: name, main: cards } as unknown as PopulatedDeck;
  return { id: name, name, format: 'modern', percentage, instances: 1, cards, example };
}

describe('the overview', () => {
  // Ten archetypes, of which the first `playing` share Bolt and Island and have one card of their
  // own; the others have no cards.
  const field = (playing: number) =>
    Array.from({ length: 10 }, (_, at) =>
      archetype(`${at}`, at < playing ? ['Bolt', 'Island', `Own ${at}`] : []),
    );

  it('shows neither basic lands nor cards that more than one archetype in five plays', () => {
    // Two of ten is exactly one in five and not yet too many.
    expect(dominantCards(field(2), 'name').size).toBe(0);
    const signature = (playing: number) =>
      toArchetypeRows(field(playing))[0]?.topCards.map(({ name }) => name);
    // With two players Bolt still counts as a signature card; with three of ten it is dropped.
    // Island is missing from both as a basic land.
    expect([signature(2), signature(3)]).toEqual([['Bolt', 'Own 0'], ['Own 0']]);
  });

  const rows = toArchetypeRows([
    archetype('elves', ['Llanowar Elves'], 30),
    archetype('Tron', ['Karn']),
    archetype('Burn', ['Lightning Bolt', 'Goblin Guide']),
  ]);
  const low = (amount: number) => ({ prices: { low: amount } }) as CardStats;
  // Burn has no price on purpose, and elves have a price of 0, which must not be taken for a
  // missing one.
  const prices = new Map([
    ['Tron', low(9)],
    ['elves', low(0)],
  ]);

  // Capitals sort before small letters, hence elves after Tron. Equal shares fall back to the
  // name, so Burn precedes Tron at 10 percent. An archetype without a price comes last in either
  // direction. Loose words may match the name or the cards in any order and case, while a quoted
  // phrase must occur as it stands.
  it.each([
    ['', 'name: a-z', 'Burn Tron elves'],
    ['', 'percent', 'elves Burn Tron'],
    ['', 'price: high to low', 'Tron elves Burn'],
    ['', 'my price: low to high', 'elves Tron Burn'],
    ['guide BURN bolt', 'percent', 'Burn'],
    ['"guide bolt"', 'percent', ''],
    ['r', 'name: a-z', 'Burn Tron elves'],
  ])('filters by "%s" and sorts by %s', (term, mode, names) => {
    expect(
      visibleRows(rows, term, mode, prices)
        .map(({ name }) => name)
        .join(' '),
    ).toBe(names);
  });
});

describe('an archetype', () => {
  it('charts costs in eight bars, and only the colours that it plays', async () => {
    // 'x' is read as 0 and fills the first bar, '-1' is left out, and '7' and '12' add up to 1.25
    // in the last bar.
    const costs = { x: 0.5, '-1': 9, '2': 3.3, '7': 1, '12': 0.25 };
    const bars = await firstValueFrom(new ArchetypeCostChartSource(of(costs)).getData());
    expect(bars.datasets?.[0]?.data).toEqual([0.5, 0, 3.3, 0, 0, 0, 0, 1.25]);
    const ring = await firstValueFrom(
      new ArchetypeColorChartSource(of({ G: 60, U: 0, W: 40 })).getData(),
    );
    // Blue is dropped for its 0, and white comes before green although the input has them the
    // other way round.
    expect([ring.labels, ring.datasets?.[0]?.data]).toEqual([
      ['White', 'Green'],
      [40, 60],
    ]);
  });

  it('lists its commander apart, and no entry without copies', () => {
    const entry = (name: string, quantity: number) =>
      buildCard({ id: name, oracle_id: name, name, quantity, type_line: 'Legendary Creature' });
    const main = [entry('Guide', 1), entry('Krenko', 1), entry('Gone', 0)];
    // The command zone holds the same entry as the main deck, so Krenko must move to the first
    // group and not show up twice.
    const deck = { format: 'duel commander', main, command: [main[1]] } as PopulatedDeck;
    expect(
      deckGroups(deck).map(({ name, cards }) => [name, ...cards.map((card) => card.name)]),
    ).toEqual([
      ['Commander', 'Krenko'],
      ['Creatures', 'Guide'],
    ]);
  });
});

describe('results', () => {
  it('have a band for each place, and a record only with a win', () => {
    // The values sit on both edges of the bands, where an off-by-one would show: 4 belongs to 3-4,
    // and 5 already to 5-8.
    const levels = [0, 1, 2, 4, 5, 8, 9, 16, 17, 32, 33, 64, 65].map(getRankLevel);
    expect(levels.join(' ')).toBe('0 1 2 3-4 5-8 5-8 9-16 9-16 17-32 17-32 33-64 33-64 65-x');
    expect(
      [
        { wins: 0, losses: 3 },
        { wins: 3, losses: 0 },
      ].map(usePlaces),
    ).toEqual([true, false]);
    // The number of players is used where it is given; otherwise the finishers are counted, and
    // called decks.
    const events = [
      { id: '', players: 1 },
      { id: '', finishers: [{}, {}, {}] },
    ];
    expect(events.map(attendanceOf)).toEqual(['1 player', '3 decks']);
  });

  it('count a finisher without a place as first', () => {
    const finishers = withPlaces([
      { place: 1, deckColors: ['W'] },
      { place: 2, deckColors: ['W', 'U'] },
      { place: 4, deckColors: ['R'] },
      { deckColors: ['R'] },
    ]);
    // Red has places 4 and 1, the latter filled in, so 5 / 2 = 2.5. White has 1 and 2, so 1.5. A
    // deck of two colours counts for both, which is why the shares add up to more than 100.
    expect(
      colorStats(finishers).map((one) => [
        one.code,
        one.percentDecks,
        one.totalPlace / one.totalDecks,
      ]),
    ).toEqual([
      ['R', 50, 2.5],
      ['W', 50, 1.5],
      ['U', 25, 2],
    ]);
  });

  it("keep an archetype's own finishers, the first of which decides the columns", () => {
    const other = { deckId: 'other', place: 1 };
    const events = [
      { id: 'undated', finishers: [{ deckId: 'a', place: 3 }] },
      { id: 'foreign', date: '2025-03-01', finishers: [other] },
      {
        id: 'league',
        date: '2025-02-01',
        finishers: [other, { deckId: 'a', wins: 3 }, { deckId: 'a', place: 2 }],
      },
    ];
    const decks = [{ id: 'a' }] as MetagameArchetype['decks'];
    // The foreign event has no finisher from the archetype's decks and is dropped. The league
    // keeps two finishers, and as the first of them has wins but no place, it shows records. The
    // undated event goes last.
    expect(recentEvents({ ...archetype('Burn'), decks, details: { events } })).toMatchObject([
      { id: 'league', hasPlaces: false, hasRecords: true, finishers: { length: 2 } },
      { id: 'undated', hasPlaces: true, hasRecords: false },
    ]);
  });
});

describe('top cards', () => {
  const card = (name: string, type_line: string, fields = {}) =>
    ({ ...buildCard({ name, type_line }), percent: 1, quantity: 1, ...fields }) as WinningCard;
  const names = (cards: WinningCard[]) => cards.map(({ name }) => name);

  it('hide basic lands until lands are chosen, and are found by their flavor names', () => {
    const cards = [
      card('Island', 'Basic Land — Island'),
      card('Zilortha', 'Creature', { flavor_name: 'King' }),
    ];
    // No chosen type means everything but basic lands; choosing Land brings them in, and several
    // types are alternatives.
    expect(names(matchingType(cards, []))).toEqual(['Zilortha']);
    expect(names(matchingType(cards, ['Land', 'Artifact']))).toEqual(['Island']);
    expect(names(matchingName(cards, 'king'))).toEqual(['Zilortha']);
    expect(matchingName(cards, '')).toHaveLength(2);
  });

  it('are the 150 most played, with rounded quantities', () => {
    // Shares run from 0 to 159 in rising order, so the result must be sorted before it is cut. The
    // quantity is a string here, and '3.96' has to come out as the number 4.
    const all = Array.from({ length: 160 }, (_, percent) =>
      card('', 'Instant', { percent, quantity: '3.96' }),
    );
    const top = mostPlayed(all);
    expect([top.length, top[0]?.percent, top[0]?.quantity]).toEqual([150, 159, 4]);
  });
});
