/*
 * Checks what the streams of ActiveDeckService emit, and how often, as decks are opened, edited
 * and switched. Each test starts with a fixed set of card records and a faked clock: open stores a
 * deck and activates it, watch collects a stream's values, and pass moves the clock so that timers
 * and promises settle. A card outside that set, named Remote, leads to a request that the test
 * answers or fails through mockHttp.
 */
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { CardPopulater } from '#cards/core';
import { buildCard, choosePrices } from '#cards/core/testing';
import { OTHER_USER_ID, pageOf, TEST_USER_ID, mockHttp } from '#core/testing';
import { transaction } from '#platform';
import { type Deck, DEFAULT_BRACKET } from '../records';
import type { DecksService } from '../service';
import { buildEntry, buildSavedDeck, startDecks } from '../testing';
import { ActiveDeckService } from './active-deck-service';

/**
 * Shock costs 2 by market and 0.5 on average, Ponder 1 and 3, so the two price ranges give
 * opposite orders.
 */
const priced = (market: number, average: number) => ({
  tcgplayer: { prices: { market } },
  summary: { average: { usd: average } },
});
/**
 * Stamped as queried now, since the service asks for records that are at most a day old.
 */
const CARDS = [
  { name: 'Shock', mana_cost: '{R}', type_line: 'Instant', prices: priced(2, 0.5) },
  { name: 'Ponder', mana_cost: '{2}{U}', type_line: 'Instant', prices: priced(1, 3) },
  { name: 'Captain', mana_cost: '{3}{W}', type_line: 'Legendary Creature — Human' },
  { name: 'Hound', mana_cost: '{G}' },
  { name: 'Soldier', type_line: 'Token Creature — Soldier', layout: 'token' },
].map((fields) => buildCard({ ...fields, queried: new Date() } as never));

const [shock, ponder] = [buildEntry('Shock', 3), buildEntry('Ponder')];
const [captain, hound] = [buildEntry('Captain'), buildEntry('Hound')];

let decks: DecksService;
let active: ActiveDeckService;

/**
 * One millisecond is enough for zero-delay timers such as the debounce of stats$, and the async
 * variant lets promises settle as well.
 */
const pass = (millis = 1) => vi.advanceTimersByTimeAsync(millis);
const stored = () => decks.query.getActive()!;

/**
 * Without an id among the fields the deck is called 'deck', so a second deck in the same test
 * needs its own id.
 */
function open(fields: Partial<Deck>, owner = TEST_USER_ID): void {
  const deck = buildSavedDeck(owner, fields);
  decks.storeDecks([deck]);
  decks.store.setActive(deck.id);
}

/**
 * Values emitted during the subscription itself are collected too, so the first one may be there
 * before the clock moves.
 */
function watch<T>(stream$: Observable<T>): T[] {
  const values: T[] = [];
  const subscription = stream$.subscribe((value) => values.push(value));
  onTestFinished(() => subscription.unsubscribe());
  return values;
}

/**
 * Gives the latest value, not the first. A stream that stays silent yields undefined in spite of
 * the type.
 */
async function now<T>(stream$: Observable<T>): Promise<T> {
  const values = watch(stream$);
  await pass();
  return values.at(-1)!;
}

/**
 * Writes a group as 'main Instants: shock ponder'. Empty groups are dropped, as the service lists
 * them too.
 */
async function groups(): Promise<string[]> {
  return (await now(active.populatedGroups$))
    .filter(({ length }) => length)
    .map(({ zone, name, cards }) => `${zone} ${name}: ${cards.map(({ id }) => id).join(' ')}`);
}

beforeEach(async () => {
  ({ decks } = await startDecks({ cards: CARDS }));
  await choosePrices();
  // Faked after the awaited set-up but before the service is created, so that the service's timers
  // obey pass.
  vi.useFakeTimers();
  active = TestBed.inject(ActiveDeckService);
});
afterEach(() => void vi.useRealTimers());

describe('ActiveDeckService', () => {
  it('repairs reference ids and the former name of Brawl, once, and leaves sound zones alone', () => {
    const bare = { ...shock, refId: undefined };
    const seen = watch(active.deck$);
    const sb = [ponder];
    open({ format: 'historic brawl', main: [bare, bare, ponder, ponder], sb });

    const refIds = stored().main.map(({ refId }) => refId);
    // The first Shock had no reference id and gets its card's id, while the first Ponder keeps its
    // own. Their second copies get new ones, which makes four distinct ids in main.
    expect([refIds[0], refIds[2], new Set(refIds).size]).toEqual(['shock', 'ref-ponder', 4]);
    expect(stored().format).toBe('brawl');
    // Compared by identity: the sideboard repeats an id from main but none of its own, so its
    // array must not be replaced.
    expect(stored().sb).toBe(sb);
    expect(seen).toEqual([stored()]);

    open({ id: 'other', format: 'Historic Brawl' });
    expect([stored().format, decks.isDirty('other')]).toEqual(['Historic Brawl', false]);
  });

  it('never repairs over an edit that the store has yet to announce', () => {
    // Subscribed before deck$, so this edit lands while the activation is still being announced.
    // deck$ then receives the older deck with two Shocks, and repairing that one would write a
    // main deck without the Hound.
    const editor = decks.query.selectActiveId().subscribe((id) => {
      if (id) decks.updateDeck({ id, main: [shock, shock, hound] });
    });
    watch(active.deck$);
    open({ main: [shock, shock] });
    editor.unsubscribe();
    expect(stored().main.map(({ id }) => id)).toEqual(['shock', 'shock', 'hound']);
    expect(new Set(stored().main.map(({ refId }) => refId)).size).toBe(3);
  });

  it('lays out the zones by format and right', async () => {
    open({ format: 'commander', command: [captain], inventoryEnabled: true });
    expect(await now(active.zoneSegments$)).toEqual([
      { name: 'deck', zone: 'main', min: 100, max: 0 },
      { name: 'ideas', zone: 'maybe' },
    ]);
    expect((await now(active.zoneVars$)).main.zoneRightName).toBe('Ideas');
    expect([await now(active.hasCommander$), await now(active.isInventoryEnabled$)]).toEqual([
      true,
      true,
    ]);

    // The command zone and the inventory flag are as before, so the flags below turn false through
    // the empty format and the other owner.
    open({ id: 'theirs', format: '', command: [captain], inventoryEnabled: true }, OTHER_USER_ID);
    expect(await now(active.zoneSegments$)).toEqual([
      { name: 'deck', zone: 'main', min: 60, max: 0 },
      { name: 'side', zone: 'sb', min: 0, max: 15 },
    ]);
    expect((await now(active.zoneVars$)).main.zoneRightName).toBe('Side');
    expect(await now(active.format$)).toBe('unknown');
    const { hasCommander$, isInventoryEnabled$, canEditDetails$, formatValidated$ } = active;
    for (const flag$ of [hasCommander$, isInventoryEnabled$, canEditDetails$, formatValidated$]) {
      expect(await now(flag$)).toBe(false);
    }
  });

  it('tells of a new record of wins, and wakes only the streams that a change concerns', async () => {
    open({ main: [shock, ponder] });
    const { record$, dirty$, ui$, selected$, cardIds$, zoneCards$, population$, colors$ } = active;
    const [records, dirty, cards] = [
      watch(record$),
      watch(dirty$),
      watch(active.populatedDeckCards$),
    ];
    // Renaming, a new record and a new quantity follow, none of which concerns these streams, so
    // each must keep its single first value.
    const quiet = [ui$, selected$, cardIds$, zoneCards$, population$, colors$].map(watch<unknown>);
    await pass();

    decks.updateDeckUI('deck', { record: { wins: 3, losses: 1, draws: 0 } });
    decks.updateDeck({ id: 'deck', name: 'Renamed' });
    decks.updateDeckCardQuantity('deck', 'main', shock, 4);
    await pass();
    expect(records.map(({ wins }) => wins)).toEqual([0, 3]);
    expect(dirty).toEqual([false, true]);
    expect(cards.map(([first]) => first?.quantity)).toEqual([3, 4]);
    expect(quiet.map(({ length }) => length)).toEqual([1, 1, 1, 1, 1, 1]);
  });

  it('never shows a deck with the cards of the one before', async () => {
    open({ main: [shock] });
    const [loaded, populated] = [watch(active.loaded$), watch(active.populatedDeck$)];
    await pass();
    // The featured Hound is in no zone, which shows further down that its record is asked for all
    // the same.
    transaction(() => open({ id: 'next', main: [ponder], featuredCard: hound }));
    expect(loaded).toEqual([false, true, false]);
    await pass();
    expect(loaded).toEqual([false, true, false, true]);
    expect(populated.map(({ id, main }) => `${id} ${main[0]?.name}`)).toEqual([
      'deck Shock',
      'next Ponder',
    ]);
    expect((await now(active.populatedFeaturedCard$))?.name).toBe('Hound');
  });

  it('shows later edits while the record of a new card is slow to come', async () => {
    open({ main: [shock] });
    const seen = watch(active.populatedZones$);
    const shown = () => seen.at(-1)?.main.map(({ id, quantity }) => `${quantity} ${id}`);
    await pass();
    decks.updateDeckCardAdd('deck', 'main', buildEntry('Remote'), 1);
    decks.updateDeckCardQuantity('deck', 'main', shock, 4);
    // Exactly the patience that the service has for a missing record. Both edits were made at the
    // same faked moment, so the wait ends here and the new quantity shows while Remote is still
    // left out.
    await pass(250);
    expect(shown()).toEqual(['4 shock']);

    const request = mockHttp.pending().find((line) => line.includes('/cards'));
    mockHttp.reply(request as `GET /${string}`, pageOf([buildCard({ name: 'Remote' })]));
    await pass();
    expect(shown()).toEqual(['4 shock', '1 remote']);
  });

  it.each([
    ['the device is back online', () => window.dispatchEvent(new Event('online'))],
    ['the user tries again elsewhere', () => TestBed.inject(CardPopulater).retry()],
  ])('asks again for missing cards when %s', async (_, happen) => {
    // Looked up anew at each call, because the retry sends a second request.
    const pendingCards = () =>
      mockHttp.pending().find((line) => line.includes('/cards')) as `GET /${string}`;
    open({ main: [shock, buildEntry('Remote')] });
    const seen = watch(active.populatedZones$);
    await pass();
    mockHttp.fail(pendingCards(), 0);
    await pass();
    expect(seen.at(-1)?.main).toHaveLength(1);

    happen();
    await pass();
    mockHttp.reply(pendingCards(), pageOf([buildCard({ name: 'Remote' })]));
    await pass();
    expect(seen.at(-1)?.main).toHaveLength(2);
  });

  it('counts and colours the populated deck, and follows a change of format', async () => {
    const main = [shock, ponder, captain, buildEntry('Soldier', 2)];
    open({ main, command: [captain], maybe: [hound] });
    // Main holds 3 Shock, 1 Ponder and 1 Captain, which makes 5; the two Soldier tokens don't
    // count.
    expect(await now(active.zoneCounts$)).toEqual({ main: 5, sb: 0, command: 1, maybe: 1 });
    // Weighted by copies: (3 × 1 + 3 + 4) / 5 = 2, without the tokens and the command zone.
    expect(await now(active.statsAverageCMC$)).toBe(2);
    // The Hound's green is missing because it is in the maybe zone. In the commander format below,
    // the Captain in the command zone decides alone.
    expect(await now(active.colors$)).toEqual(['W', 'U', 'R']);
    decks.updateDeck({ id: 'deck', format: 'commander' });
    expect(await now(active.colors$)).toEqual(['W']);
  });

  it('keeps commanders out of the groups unless asked, but not companions', async () => {
    open({
      format: 'commander',
      command: [captain, hound],
      main: [ponder, captain, shock],
      sb: [hound],
    });
    // The Captain's copy in main is hidden as a commander, but the Hound's in the sideboard stays,
    // though it is in the command zone too.
    expect(await groups()).toEqual(['main Instants: shock ponder', 'sb Creatures: hound']);
    // Three Shocks at 1 and one Ponder at 3 give 6 / 4 = 1.5.
    expect((await now(active.populatedGroups$)).find(({ length }) => length)?.cmc).toBe(1.5);
    decks.updateShowCommanders(true);
    expect(await groups()).toContain('main Creatures: captain');
  });

  it.each([
    ['exact', 'shock ponder', 7],
    ['average', 'ponder shock', 4.5],
  ] as const)('orders and values by the %s prices', async (range, order, value) => {
    open({ main: [ponder], sb: [shock], maybe: [ponder, shock] });
    decks.updatePriceSummaryRange(range);
    decks.updateGroupByMode('price: high to low');
    expect(await groups()).toContain(`maybe Price: High to Low: ${order}`);
    const stats = watch(active.stats$);
    await pass(100);
    // The maybe zone is left out, so 1 Ponder and 3 Shocks count: 1 + 3 × 2 = 7 exact, 3 + 3 × 0.5
    // = 4.5 on average. A single entry also shows that the statistics were emitted once.
    expect(stats).toMatchObject([{ total: 4, prices: { market: value } }]);
  });

  it('shows the cards of a deck from elsewhere whose tags are no list', async () => {
    const broken = { tags: 'burn' as unknown as string[] };
    open({ main: [{ ...shock, details: broken }, ponder], details: broken });
    expect(await now(active.cardTagsOrdered$)).toEqual(['other']);
    expect(await groups()).toEqual(['main Instants: shock ponder']);
  });

  it('orders, switches off and groups by card tags', async () => {
    const tagged = (entry: typeof shock, ...tags: string[]) => ({ ...entry, details: { tags } });
    open({
      main: [tagged(shock, ' Burn ', 'cheap'), tagged(ponder, 'draw'), hound],
      details: { tags: ['DRAW', 'gone'], tagsEnabled: { burn: false } },
    });
    decks.updateGroupByMode('tags');
    // Names are trimmed and lowercased before they are matched, so 'DRAW' puts draw first, and
    // gone is dropped as no card has it. Burn is switched off but still listed; it is missing from
    // the groups below, where Shock shows under Cheap alone.
    expect(await now(active.cardTagsOrdered$)).toEqual(['draw', 'burn', 'cheap', 'other']);
    expect(await groups()).toEqual([
      'main Draw: ponder',
      'main Cheap: shock',
      'main Un-tagged Creatures: hound',
    ]);

    const maps = watch(active.cardTagsMap$);
    decks.updateDeckCardDetails('deck', 'main', hound, { tags: ['cheap'] });
    // The Hound moves from other to cheap. The reserved group stays as an empty list while the
    // deck has entries, hence 0 and not undefined.
    expect(maps.map((map) => [map['cheap']?.length, map['other']?.length])).toEqual([
      [1, 1],
      [2, 0],
    ]);
  });

  it("joins the format's and the bracket's violations, and finds each card's once", async () => {
    open({ main: [shock, ponder], sb: [shock] });
    const banned = { card: 'Shock', zone: 'main', message: 'Banned' };
    const small = { message: 'Too small' };
    decks.updateDeckUI('deck', { violations: [banned, small] });
    expect(await now(active.violations$)).toEqual([banned, small]);
    decks.updateDeckUI('deck', { bracket: { ...DEFAULT_BRACKET, violations: [{ ...banned }] } });
    // The bracket's copy of the ban is joined on without removing duplicates: 2 + 1 = 3.
    expect(await now(active.violations$)).toHaveLength(3);
    // Here the equal copy is dropped, the violation without a card has no place, and the Shock in
    // the sideboard stays unmarked because the ban names main.
    expect(await now(active.violationsMaps$)).toEqual({
      main: { 'oracle-shock': [banned] },
      sb: {},
      command: {},
      maybe: {},
    });
  });
});
