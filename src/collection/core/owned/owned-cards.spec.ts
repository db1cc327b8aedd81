/*
 * Exercises the owned and needed counts from the stores through the services to the pipes. Tests
 * fill the collection and deck stores with `hold`, then read streams with `follow`, which moves
 * fake time forward so that debounced searches can answer. The calculation of missing and wanted
 * copies is also called directly, without stores. The helpers rely on the fake timers and the test
 * module that are set up before each test.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { type Observable, of } from 'rxjs';
import { CardsService, listify, noteOracleIds } from '#cards/core';
import { buildCard, provideStoredCards } from '#cards/core/testing';
import { SyncState } from '#core';
import { OTHER_USER_ID, provideTestCore } from '#core/testing';
import { type Deck, DecksStore } from '#decks/core';
import { buildDeck, buildEntry } from '#decks/core/testing';
import { NIL_UUID } from '#util';
import type { Binder } from '../records';
import { sumQuantities } from '../rules';
import { CollectionStore } from '../store';
import { buildBinder } from '../testing';
import { COLLECTED_TYPES } from './collection-index-result';
import { IndexCountPipe } from './count-pipes';
import { DeckNeedsProvider } from './deck-needs-provider';
import { calculateMissingWanted } from './missing-wanted';
import { NeedsService } from './needs-service';
import { OwnedCardsPipe, OwnedDeckCardsPipe } from './owned-cards-pipes';
import { OwnedCardsService } from './owned-cards-service';

const bolt = (quantity = 1) => buildEntry('Bolt', quantity);
/**
 * The same card as `bolt` in another printing: the oracle id is shared and only the id differs.
 * Tests use the pair to show that copies of either printing count for the card.
 */
const oldBolt = (quantity = 1) => buildEntry('Bolt', quantity, { id: 'old-bolt' });
/**
 * `type` marks the bucket of a deck entry. Left undefined, the entry counts as owned.
 */
const bear = (quantity = 1, type?: string) => buildEntry('Bear', quantity, { details: { type } });

/**
 * The three sets cover the edge cases of a percentage: a normal count, a count of zero although a
 * card exists, and a set with neither a count nor cards in the dictionary.
 */
const catalogue = {
  loadCardSets: () =>
    of([{ code: 'new', card_count: 3 }, { code: 'old', card_count: 0 }, { code: 'nil' }]),
  loadCardSetDictionary: () => of({ new: [bolt(), bear()], old: [oldBolt()] }),
};

/**
 * Leaving out `decks` passes an empty list to the deck store.
 */
function hold(binders: Binder[], decks: Deck[] = []): void {
  TestBed.inject(CollectionStore).set(binders);
  TestBed.inject(DecksStore).set(decks);
}

/** Follows a stream; calling the result lets time pass and gives the latest value. */
function follow<T>(stream$: Observable<T>) {
  // Stays undefined until the stream first emits, which lets a test check that nothing has arrived
  // yet.
  let latest: T;
  const subscription = stream$.subscribe((value) => (latest = value));
  onTestFinished(() => subscription.unsubscribe());
  // Advancing asynchronously also lets promises settle between timers. That matters because a
  // search is debounced first and then answers through a promise.
  const read = (millis = 5) => vi.advanceTimersByTimeAsync(millis).then(() => latest);
  return Object.assign(read, { stop: () => subscription.unsubscribe() });
}

describe('owned and needed cards', { timeout: 60_000 }, () => {
  let needs: NeedsService;

  beforeEach(() => {
    // Fake timers have to be in place before a stream is followed, since `follow` can only advance
    // timers that were scheduled on them.
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideStoredCards([buildCard({ name: 'Bolt' })]),
        { provide: CardsService, useValue: catalogue },
      ],
    });
    needs = TestBed.inject(NeedsService);
  });
  afterEach(() => vi.useRealTimers());

  it('agree with a plain count, through any changes of the collection', async () => {
    // Eight printings share three oracle ids: p0, p3 and p6 all belong to o0. Exact and inexact
    // matching therefore give different counts.
    const printing = fc.nat(7).map((n) => ({ id: `p${n}`, oracle_id: `o${n % 3}` }));
    const type = fc.constantFrom(...COLLECTED_TYPES, 'arena' as const, undefined);
    const entries = fc.array(
      fc
        .tuple(printing, fc.integer({ min: 1, max: 9 }), type)
        .map(([card, quantity, type]) => ({ ...card, quantity, details: { type } })),
      { maxLength: 6 },
    );
    // With just three ids, a later step often replaces a holder from an earlier one instead of
    // adding another. An undefined `inventoryEnabled` is worth its place too: the plain count
    // below includes such a binder but leaves out such a deck.
    const common = {
      id: fc.constantFrom('a', 'b', 'c'),
      inventoryEnabled: fc.constantFrom(true, false, undefined),
    };
    const binder = fc
      .tuple(entries, fc.record({ ...common, type }))
      .map((args) => buildBinder(...args));
    // "maybe" is filled although the plain count reads only the main deck and sideboard, so copies
    // wrongly taken from there would show up as a difference. The tags are either empty or mark
    // the deck as archived, which takes it out of the count.
    const deck = fc
      .record({
        ...common,
        main: entries,
        sb: entries,
        maybe: entries,
        tags: fc.subarray(['archived']),
      })
      .map((fields) => buildDeck(fields));
    const steps = fc.array(fc.tuple(binder, deck), { minLength: 1, maxLength: 6 });

    const property = fc.property(
      fc.array(printing),
      fc.boolean(),
      steps,
      async (asked, exact, steps) => {
        hold([]);
        // These maps are the plain model of the stores: a holder put again under the same id
        // replaces the earlier one.
        const [binders, decks] = [new Map<string, Binder>(), new Map<string, Deck>()];
        const inBinders = follow(needs.getOwnedCards(asked, { exact }));
        const inDecks = follow(needs.getOwnedDeckCards(asked, { exact }));
        for (const [binder, deck] of steps) {
          TestBed.inject(CollectionStore).put(binder);
          TestBed.inject(DecksStore).put(deck);
          binders.set(binder.id, binder);
          decks.set(deck.id, deck);
          const results = [await inBinders(), await inDecks()];

          for (const type of COLLECTED_TYPES) {
            // A binder's cards all fall under the type of the binder, whereas each deck entry has
            // its own type and falls back to `haves`.
            const held = [
              ...[...binders.values()]
                .filter((one) => one.type === type && one.inventoryEnabled !== false)
                .flatMap(({ cards }) => listify(cards)),
              ...[...decks.values()]
                .filter((one) => one.inventoryEnabled && !one.tags?.length)
                .flatMap(({ main, sb }) => [...main, ...sb])
                .filter(({ details }) => (details?.type ?? 'haves') === type),
            ];
            for (const card of asked) {
              const key = exact ? 'id' : 'oracle_id';
              const counts = results.map((result) =>
                new IndexCountPipe().transform(card, result, { type, exact }),
              );
              expect(counts.reduce((a, b) => a + b)).toBe(
                sumQuantities(held.filter((one) => one[key] === card[key])),
              );
            }
          }
        }
        inBinders.stop();
        inDecks.stop();
      },
    );
    await fc.assert(property, { seed: 7, numRuns: 60 });
  });

  it('count a card as one, whichever of its oracle ids its copies are held under', async () => {
    const present = buildEntry('Sampled', 1);
    // Two copies held under an older oracle id of the same card. `noteOracleIds` has to be told of
    // both ids before anything is looked up.
    const former = { ...present, id: 'former', oracle_id: 'former', quantity: 2 };
    const all_oracle_ids = [present.oracle_id, former.oracle_id];
    noteOracleIds(buildCard({ name: 'Sampled', all_oracle_ids }));
    const binder = buildBinder([former]);
    hold([binder], [buildDeck({ inventoryEnabled: true, main: [former, present] })]);

    // Asking under either id, or both at once, must give the same totals: 2 in the binder, and 2 +
    // 1 = 3 in the deck. Asking for both must not count the copies twice.
    for (const asked of [[present], [former], [present, former]]) {
      const owned = [
        await follow(needs.getOwnedCards(asked))(),
        await follow(needs.getOwnedDeckCards(asked))(),
      ];
      expect(owned.map(({ haves }) => sumQuantities(haves))).toEqual([2, 3]);
    }
    // The two entries merge into one that asks for 1 + 2 = 3 copies. The binder holds 2, so 1 is
    // missing.
    const { missing } = calculateMissingWanted({ haves: [binder] }, [present, former]);
    expect(missing.map(({ quantity }) => quantity)).toEqual([1]);
  });

  it("leave out other people's binders and those being deleted, and search only what changed", async () => {
    const binders = ['mine', 'deleted', 'edited'].map((id) => buildBinder([bolt()], { id }));
    hold([...binders, buildBinder([bolt()], { id: 'theirs', sourceId: OTHER_USER_ID })]);
    const store = TestBed.inject(CollectionStore);
    // The binder is still in the store at this point and is only marked as being deleted, so it is
    // the mark that must keep it out of the results.
    store.updateBinderUI('deleted', { syncState: SyncState.Deleting });
    const owned = follow(needs.getOwnedCards([bolt()]));
    const before = (await owned()).haves;
    expect(before.map(({ binderId }) => binderId)).toEqual(['mine', 'edited']);

    store.put(buildBinder([bolt(3)], { id: 'edited' }));
    const after = (await owned()).haves;
    // The entry of the untouched binder must be the very same object as before, which shows that
    // its earlier answer was reused. Only the edited binder brings a new entry, now with 3 copies.
    expect([after[0] === before[0], after[1]?.quantity]).toEqual([true, 3]);
  });

  it.each([
    [1, 2, 1, 2],
    [0, 0, 4, 0],
    [5, 0, 0, 0],
    [0, 6, 0, 4],
    [3, 3, 0, 1],
    [-2, 0, 4, 0],
  ])(
    'of 4, with %i owned and %i wanted, are %i missing and %i wanted',
    (have, want, missing, wanted) => {
      // The owned copies are of the other printing and still count. The nine in the switched-off
      // binder do not, or nothing would ever be short. In the last row, -2 owned counts as none,
      // so all 4 are missing.
      const inventory = {
        haves: [buildBinder([oldBolt(have)]), buildBinder([bolt(9)], { inventoryEnabled: false })],
        wants: [buildBinder([bolt(want)])],
      };
      // The 4 asked copies are split over two printings, which must be merged before they are
      // compared.
      const result = calculateMissingWanted(inventory, [bolt(2), oldBolt(2)]);
      expect([needs.quantityMissing(result, bolt()), needs.quantityWanted(result, bolt())]).toEqual(
        [missing, wanted],
      );
    },
  );

  it('of an inventory deck are only the entries marked as not owned, but all in Arena', async () => {
    // The 4 Bolts have no mark, so the deck itself owns them on paper and only the Bears are
    // needed. Arena ignores those marks and lacks all 4 + 2 = 6.
    const deck = buildDeck({
      format: 'historic',
      inventoryEnabled: true,
      main: [bolt(4), bear(2, 'wants')],
    });
    const { missing, arena } = await follow(needs.calculateNeededCards$(of(deck)))();
    expect(missing).toMatchObject([{ id: 'bear', quantity: 2, zone: 'main' }]);
    expect(sumQuantities(arena)).toBe(6);
  });

  it('follow the active deck two seconds behind, while they are switched on', async () => {
    // The deck asks for 2 + 1 = 3 Bolts over two zones and the binder has 1, so 2 are missing.
    hold([buildBinder([bolt(1)])], [buildDeck({ main: [bolt(2)], sb: [bolt(1)] })]);
    const store = TestBed.inject(DecksStore);
    store.setActive('deck');
    const provider = TestBed.inject(DeckNeedsProvider);
    const missing = follow(provider.missingCards$);
    const pipe = TestBed.runInInjectionContext(() => new OwnedCardsPipe());
    // Both zones ask for the Bolt, so the one copy is found once for each. Naming the sideboard
    // keeps a single entry and a total of 1.
    const owned = follow(pipe.transform(bolt(), provider.ownedCards$, { zone: 'sb' }));

    // One millisecond before the wait is over, nothing may have been emitted, not even an empty
    // result.
    expect(await missing(1999)).toBeUndefined();
    expect((await missing(1)).missing).toMatchObject([{ quantity: 2 }]);
    expect(await owned()).toMatchObject({
      total: 1,
      haves: [{ id: 'bolt', binderId: 'binder' }],
    });
    // Switching the display off must replace the last result with an empty one at once, without
    // another wait of two seconds.
    store.updateUI({ displayMissingCards: false });
    expect((await missing()).missing).toEqual([]);
  });

  it('in decks leave out the open deck', async () => {
    const fields = { inventoryEnabled: true, main: [bolt(2), bear(1)] };
    // Both decks hold the same cards, so a total of 4 would mean that the open deck was counted.
    hold([], [buildDeck({ id: 'open', ...fields }), buildDeck({ id: 'other', ...fields })]);
    const pipe = TestBed.runInInjectionContext(() => new OwnedDeckCardsPipe());
    // Populating drops entries without a card record, so this also depends on the Bolt being among
    // the stored cards.
    const totals = await follow(pipe.transform(bolt(), { sourceId: 'open', populate: true }))();
    expect(totals).toMatchObject({ total: 2, haves: [{ deckId: 'other', deckZone: 'main' }] });
  });

  it.each([
    ['any', {}, ['bolt', 'old-bolt', 'bear']],
    ['none', {}, ['bolt', 'old-bolt', 'bear']],
    ['haves', {}, ['bolt', 'old-bolt']],
    ['wants', { search: 'binders' }, []],
    ['any', { type: 'oracle_id', search: 'decks' }, ['oracle-bolt', 'oracle-bear']],
  ] as const)('give the ids for the mode %s with %j', async (mode, options, ids) => {
    // The binder has one printing and the deck the other, so the expected ids show which of the
    // two was searched. The Bear is marked as wanted and therefore drops out for `haves`.
    hold(
      [buildBinder([bolt()], { inventoryEnabled: true })],
      [buildDeck({ inventoryEnabled: true, main: [oldBolt(), bear(1, 'wants')] })],
    );
    const ids$ = TestBed.inject(OwnedCardsService).getCollectedIds$(mode, options);
    // The nil UUID closes every list, even the one that finds no cards.
    expect(await follow(ids$)()).toEqual([...ids, NIL_UUID]);
  });

  it('give the progress of each set, and keep it current', async () => {
    hold(
      [buildBinder([bolt(4), oldBolt()])],
      [buildDeck({ inventoryEnabled: true, main: [bolt()] })],
    );
    const service = TestBed.inject(OwnedCardsService);
    // Copies do not raise the count: five Bolts are still 1 of the 3 cards in the set, or 33
    // percent.
    expect(await follow(service.collected$)()).toMatchObject({
      new: { count: 1, percent: 33 },
      old: { count: 1, percent: 100 },
      nil: { count: 0, percent: 0 },
    });
    // The stream of the one set is followed before the second binder is added, so the new count
    // has to arrive as an update. The three entries are the Bolt in the binder, the Bolt in the
    // deck and the new Bear.
    const progress = follow((await follow(service.collectedBySet$)())['new'] ?? of());
    TestBed.inject(CollectionStore).put(buildBinder([bear()], { id: 'second' }));
    expect(await progress()).toMatchObject({ count: 2, inventory: { haves: { length: 3 } } });
  });
});
