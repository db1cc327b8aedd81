/*
 * Tests how decks are joined with card records, cached and measured. `start` stocks the app with
 * the given cards and puts counting stubs in place of the card requests, which shows what was
 * found locally and what came out of `catalogue`. The clock is faked, so cards go stale and cache
 * lifetimes run out when a test moves the date, while delayed work runs when it advances the
 * timers.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, lastValueFrom, map, of, throwError, timer, toArray } from 'rxjs';
import { type Card, CardSearchClient } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { CacheService } from '#core';
import { DecksModule } from '../pipes';
import type { Deck } from '../records';
import type { DecksService } from '../service';
import { getKnownCounts } from '../store';
import { buildDeck, buildEntry, startDecks } from '../testing';
import { MissingPrintingsError, type PopulateDeckOptions } from './cached-deck-populater';
import { DeckPopulater } from './deck-populater';
import { DecksCache } from './decks-cache';

const NOW = new Date('2025-06-01');
const DAY = 86_400_000;

const opt = buildCard({ name: 'Opt', mana_cost: '{U}', queried: NOW });
const shock = buildCard({ name: 'Shock', mana_cost: '{R}', queried: NOW });
const deck = buildDeck({
  featuredCard: { id: shock.id, oracle_id: shock.oracle_id },
  main: [
    buildEntry('Opt', 3, { details: { finish: 'foil' } }),
    buildEntry('Opt', 1, { refId: 'plain' }),
  ],
  sb: [buildEntry('Shock', 2)],
  tokens: [buildEntry('Goblin')],
});
/**
 * Unknown is not among the cards given to `start`, so it has to come from the catalogue or stay
 * missing.
 */
const withUnknown = { ...deck, maybe: [buildEntry('Unknown')] };

let decks: DecksService;
/** The back end's catalogue, and the requests for it. */
let catalogue: Card[];
let requests: number;

async function start(cards: Card[]): Promise<void> {
  ({ decks } = await startDecks({ cards, signedIn: false }));
  const client = TestBed.inject(CardSearchClient);
  // Reads `catalogue` at call time, so that a list assigned after `start` is the one served.
  const answer = () => (requests++, catalogue);
  vi.spyOn(client, 'getAllCards').mockImplementation(() => of(answer()));
  vi.spyOn(client, 'getCardById').mockImplementation((id) =>
    of({ doc: answer().find((card) => card.id === id) ?? null }),
  );
}

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  catalogue = [];
  requests = 0;
  return start([opt, shock]);
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('DeckPopulater', () => {
  const populater = () => TestBed.inject(DeckPopulater);

  // `toCardTable` strips the four borrowed entry fields, so the quantities stay 3 and 1 rather
  // than 9. Shock has no faces here, and the static path drops such records, which empties the
  // sideboard and removes the icon.
  it('gives each entry its own fields, even from a population of other entries', () => {
    const borrowed = {
      ...opt,
      quantity: 9,
      refId: 'theirs',
      zone: 'sb',
      details: { notes: 'Theirs' },
    };
    const populated = populater().populateDeckStatic(deck, {
      population: [borrowed, { ...shock, card_faces: undefined }],
    });
    expect(populated).toEqual({
      ...deck,
      featuredCard: undefined,
      main: deck.main.map((entry) => ({ ...opt, ...entry })),
      sb: [],
    });
    expect(populated.tokens).toBe(deck.tokens);
  });

  // Each row gives the options, the entries found in main, sb and maybe, and the requests made.
  // With `population: [opt]` alone nothing else is looked up, so Shock is left out too. Adding
  // `loadMissing` finds Shock locally and fetches Unknown with one request.
  it.each([
    [{ loadMissing: false }, [2, 1, 0], 0],
    [{}, [2, 1, 1], 1],
    [{ population: [opt] }, [2, 0, 0], 0],
    [{ population: [opt], loadMissing: true }, [2, 1, 1], 1],
  ])('looks as far for cards as it is told to (%#)', async (options, lengths, expectedRequests) => {
    catalogue = [buildCard({ name: 'Unknown' })];
    const { main, sb, maybe } = await firstValueFrom(
      populater().populateDeck(withUnknown, options),
    );
    expect([[main.length, sb.length, maybe.length], requests]).toEqual([lengths, expectedRequests]);
  });

  it('finds the cards of Arena by their numbers', async () => {
    catalogue = [{ ...buildCard({ name: 'Opt' }), arena_id: 7 }];
    const digital = {
      main: [
        { arena_id: 7, quantity: 4 },
        { arena_id: 8, quantity: 1 },
      ],
    } as unknown as Deck;
    // Number 7 is merged into its entry, 8 is unknown and stays as it was. The merge works on a
    // clone, so the given entry gains no name.
    const [populated] = await firstValueFrom(populater().populateArenaDecks([digital]));
    expect(populated?.main).toEqual([{ ...catalogue[0], quantity: 4 }, digital.main[1]]);
    expect(digital.main[0]).not.toHaveProperty('name');
    expect(await firstValueFrom(populater().populateArenaDecks([buildDeck()]))).toEqual([]);
  });
});

describe('populateDeck$', () => {
  const cache = () => TestBed.inject(DecksCache);

  async function deliveries(given: Deck, options?: PopulateDeckOptions) {
    const all = await lastValueFrom(decks.populateDeck$(given, options).pipe(toArray()));
    // Lets pending promise callbacks finish, so that a deck being written to the cache is there
    // when the test looks.
    await vi.advanceTimersByTimeAsync(0);
    return all;
  }

  it('delivers once while the cards are fresh, and twice when they have been refreshed', async () => {
    expect([(await deliveries(deck)).length, (await deliveries(deck)).length, requests]).toEqual([
      1, 1, 0,
    ]);

    // Three days make the held cards stale. The new `queried` is read from the moved clock, so the
    // catalogue's records count as fresh. The stale deck is delivered first, and the refreshed one
    // ends up in the cache.
    vi.setSystemTime(NOW.getTime() + 3 * DAY);
    catalogue = [opt, shock].map((card) => ({ ...card, rarity: 'rare', queried: new Date() }));
    expect((await deliveries(deck)).map(({ sb }) => sb[0]?.rarity)).toEqual(['common', 'rare']);
    expect((await cache().retrieve('deck'))?.sb[0]?.rarity).toBe('rare');
  });

  it('makes do with stale cards that can be had nowhere else', async () => {
    await start([]);
    const population$ = of([opt, shock].map((card) => ({ ...card, queried: null })));
    expect(await deliveries(deck, { population$ })).toMatchObject([
      { sb: [{ name: 'Shock', quantity: 2 }] },
    ]);
  });

  it('fails for a printing that is nowhere, or delivers the rest uncached when asked to', async () => {
    // The rejection is turned into a value that can be compared. Neither this attempt nor the
    // partial one may leave a deck in the cache.
    const error = await deliveries(withUnknown).catch((failure: unknown) => failure);
    expect(error).toEqual(new MissingPrintingsError(['unknown']));
    expect(await deliveries(withUnknown, { allowPartial: true })).toMatchObject([
      { maybe: [], sb: [{ name: 'Shock' }] },
    ]);
    expect(await cache().retrieve('deck')).toBeNull();
  });

  it('caches no deck whose cards arrive after a sign-out has emptied the cache', async () => {
    // Not awaited yet, since the cards come after 1000 ms of faked time. The cache is cleared at
    // 500, between subscription and arrival, so the deck is still delivered but not kept.
    const delivered = deliveries(deck, { population$: timer(1000).pipe(map(() => [opt, shock])) });
    await vi.advanceTimersByTimeAsync(500);
    await TestBed.inject(CacheService).clearAll();
    await vi.advanceTimersByTimeAsync(500);
    expect(await delivered).toHaveLength(1);
    expect(await cache().retrieve('deck')).toBeNull();
  });

  it('caches the decks of tournaments for two weeks only', async () => {
    await deliveries(deck);
    await deliveries({ ...deck, id: 'played', source: 'paper_tournament' });
    // Day 15 is past the 14 days of `TTL_TRANSIENT`, while the deck without that source is still
    // kept.
    vi.setSystemTime(NOW.getTime() + 15 * DAY);
    expect([!!(await cache().retrieve('deck')), await cache().retrieve('played')]).toEqual([
      true,
      null,
    ]);
  });
});

describe('DecksModule', () => {
  // `precacheDeck` adds no text. The last figure, 0.3995, is the chance of at least one of 4
  // copies among 7 cards from 60: 1 - (53 * 52 * 51 * 50) / (60 * 59 * 58 * 57).
  @Component({
    imports: [DecksModule.imports],
    template: `
      @for (deck of listed(); track deck.id) {
        {{ deck | precacheDeck }}
      }
      {{ listed()[0] | deckname }}, {{ 'sb' | zonename: { style: 'short' } }},
      {{ null | cardMaxQuantity: 'brawl' }},
      {{ (4 | hypergeometric: { populationTotal: 60 }).gte.toFixed(4) }}
    `,
  })
  class DeckList {
    readonly listed = signal<Deck[]>([deck, { ...deck, id: 'second' }]);
  }

  it('brings the transforms, and has listed decks measured together, and again after a change of cards or prices', async () => {
    const runs = vi.spyOn(TestBed.inject(DeckPopulater), 'populateDecks');
    const fixture = TestBed.createComponent(DeckList);
    const show = async (listed: Deck[]) => {
      decks.storeDecks(listed);
      fixture.componentInstance.listed.set(listed);
      fixture.detectChanges();
      await vi.advanceTimersByTimeAsync(1500);
    };

    await show(fixture.componentInstance.listed());
    expect(fixture.nativeElement.textContent.trim().replace(/\s+/g, ' ')).toBe(
      'Test Deck, Side, 1, 0.3995',
    );
    expect(decks.query.ui.getEntity('second')).toMatchObject({
      colors: ['U', 'R'],
      counts: { main: 4, sb: 2 },
      stats: { total: 6 },
    });

    const grown = { ...deck, id: 'second', main: [buildEntry('Opt', 60)] };
    await show([{ ...deck, name: 'Renamed' }, grown]);
    // The first two decks share one run. The renamed deck has the same cards and isn't measured
    // again, but the grown one is.
    expect(runs.mock.calls.map(([queued]) => queued?.map((one) => one?.id))).toEqual([
      ['deck', 'second'],
      ['second'],
    ]);
    // The counts recorded for the grown deck must not be taken for those of `deck`, which has 4
    // main cards.
    expect(getKnownCounts(grown, decks.query.ui.getEntity('second'))?.main).toBe(60);
    expect(getKnownCounts(deck, decks.query.ui.getEntity('second'))).toBeUndefined();

    decks.updatePriceSummaryRange('budget');
    expect(decks.query.ui.getEntity('deck')?.stats).toBeUndefined();
    await vi.advanceTimersByTimeAsync(1500);
    expect(decks.query.ui.getEntity('deck')?.stats?.total).toBe(6);

    // Without a record for Unknown no stats are stored. The `online` event brings another try, now
    // that the catalogue has the card.
    const unknown = { ...deck, id: 'unknown', main: [buildEntry('Unknown', 60)], sb: [] };
    await show([unknown]);
    expect(decks.query.ui.getEntity('unknown')?.stats).toBeUndefined();
    catalogue = [buildCard({ name: 'Unknown', queried: NOW })];
    window.dispatchEvent(new Event('online'));
    await vi.advanceTimersByTimeAsync(1500);
    expect(decks.query.ui.getEntity('unknown')?.stats?.total).toBe(60);

    // One failed run must not stop later ones: the deck shown next is still counted.
    runs.mockReturnValueOnce(throwError(() => new Error('No cards')));
    await show([{ ...deck, id: 'failing' }]);
    await show([{ ...deck, id: 'later' }]);
    expect(decks.query.ui.getEntity('later')?.counts).toMatchObject({ main: 4 });

    const costing = (usd: number) => ({ ...opt, prices: { summary: { average: { usd } } } });
    // Two days on, the held Opt is refreshed from the catalogue and brings a price: 60 copies at 3
    // make 180.
    vi.setSystemTime(NOW.getTime() + 2 * DAY);
    catalogue = [costing(3), shock];
    await show([{ ...grown, id: 'listed only' }]);
    expect(decks.query.ui.getEntity('listed only')?.stats?.prices).toMatchObject({ market: 180 });
  });
});
