/*
 * Tests the catalogue service together with the real query, store and cache, with HTTP mocked and
 * the clock faked. Most tests record a stream into an array, let pending work finish, answer or
 * fail the request, and then compare the whole array, so that surplus emissions show up as well as
 * missing ones. An open deck is played by a filter provider backed by a subject.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, from, NEVER, type Observable, of } from 'rxjs';
import { AuthService } from '#core';
import { provideTestCore, provideTestPlatform, signIn, mockHttp } from '#core/testing';
import { Time } from '#util';
import { CardPopulater } from '../database';
import type { SearchFilter, SearchFilters } from '../query';
import { CardsCache } from './cards-cache';
import { CardsQuery } from './cards-query';
import { CardsService } from './cards-service';
import { CARDS_INITIAL_STATE } from './cards-state';
import { toPriceMotionData } from './price-motion';

const MOVERS = 'GET /cards/movers';
const ALLOWED = 'GET /cards/allowed_values';

const red: SearchFilter = { group: 'general', type: 'list', value: ['R'] };
const setting: SearchFilter = { group: 'settings', combinator: 'only' };

/**
 * Runs the timers that are due and the promises behind them without moving the clock, so cache
 * reads and writes can finish while ages stay exact.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/**
 * The array is returned at once and goes on filling, so a test can act first and compare later. An
 * error becomes the entry 'failed', which shows its place among the values.
 */
function record<T>(values$: Observable<T>): (T | 'failed')[] {
  const values: (T | 'failed')[] = [];
  values$.subscribe({ next: (value) => values.push(value), error: () => values.push('failed') });
  return values;
}

describe('CardsService', () => {
  let service: CardsService;
  let query: CardsQuery;

  // The subject emits its current value on subscription, which the query needs before it can
  // combine the deck's filters with the global ones.
  function openDeck() {
    const filters = new BehaviorSubject<SearchFilters>({});
    const handle = query.registerFilterStorageProvider({
      label: 'This Deck',
      get: () => filters.value,
      select: () => filters,
      set: (value) => filters.next(value),
    });
    return { filters, handle };
  }

  // The clock is faked before any service is created, so that timers they set are under the test's
  // control. The populater hands back the ids it is given, which lets tests compare ids instead of
  // cards. Console errors and the error handler are silenced because several tests provoke
  // failures.
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'error').mockReturnValue();
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideTestPlatform(),
        { provide: ErrorHandler, useValue: { handleError: () => undefined } },
        { provide: CardPopulater, useValue: { populate: (ids: string[]) => of(ids) } },
      ],
    });
    service = TestBed.inject(CardsService);
    query = TestBed.inject(CardsQuery);
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // The second call has to send a new request, or there would be nothing to reply to: a failed
  // load must not be kept.
  it('orders the allowed values for the widgets, and asks again after a failure', async () => {
    const failed = record(service.loadAllowedValues());
    await settle();
    mockHttp.fail(ALLOWED);
    const loaded = record(service.loadAllowedValues());
    await settle();
    const mana_cost = 'W U B R G 2/W W/U W/P X 1 C'.split(' ');
    // The reply lacks finishes and cmc, which still come out as a fixed list and an empty one.
    // Colors gain a 'C', while color_identity already has one and gets no second.
    mockHttp.reply(ALLOWED, { doc: { colors: ['W'], color_identity: ['C', 'W'], mana_cost } });

    expect(failed).toEqual(['failed']);
    expect(loaded).toEqual([
      {
        colors: ['W', 'C'],
        color_identity: ['C', 'W'],
        finishes: ['etched', 'foil', 'nonfoil'],
        cmc: [],
        mana_cost: 'B G R U W W/P 2/W W/U 1 X C'.split(' '),
      },
    ]);
  });

  // The filter is changed after the failure, so the second entry proves that the stream has
  // outlived it.
  it('goes on following the filters when the allowed values cannot be loaded', async () => {
    const parsed = record(service.getParsedSearchFilters$());
    await settle();
    mockHttp.fail(ALLOWED, 0);
    await settle();
    service.updateSearchFilters({ colors: { type: 'list', value: ['R'] } });
    expect(parsed).toEqual([{}, { colors: 'R' }]);
  });

  // Loading through the cache with a ready-made source is just a way to fill the store; the key
  // must be the one that the service reads.
  it('serves a stored set dictionary without loading the sets', async () => {
    record(TestBed.inject(CardsCache).load$('card_set_dictionary', of({ abc: [] })));
    await settle();
    const dictionaries = record(service.loadCardSetDictionary());
    await settle();
    expect([dictionaries, mockHttp.pending()]).toEqual([[{ abc: [] }], []]);
  });

  it('keeps stale movers until new ones have come', async () => {
    // Two hours old, so stale for a `ttl` of 3600 seconds, yet well within the default lifetime in
    // the cache.
    const queried = new Date(Date.now() - 2 * Time.HOUR).toISOString();
    const old = toPriceMotionData({ queried, population: [] });
    await TestBed.inject(CardsCache).saveMovers(old);
    const load = async (ttl?: number) => {
      const loaded = record(service.loadPriceMotion({ ttl }));
      await settle();
      return loaded;
    };

    const offline = await load(3600);
    mockHttp.fail(MOVERS, 0);
    expect(offline).toEqual([old, 'failed']);
    // Without a `ttl` the stored movers are fresh at any age, so a single value and no request
    // show that the failure left them in place.
    expect([await load(), mockHttp.pending()]).toEqual([[old], []]);

    const online = await load(3600);
    // The options are gathered across categories in the order they are first met: 'low' comes from
    // a, 'market' is added by b, and the second 'low' is dropped. A period whose data are null is
    // still listed.
    const categories = {
      a: { daily: { percent: { low: [] } }, weekly: null },
      b: { daily: { difference: { market: [], low: [] } } },
    };
    mockHttp.reply(MOVERS, { doc: { categories } });
    const options = {
      category: ['a', 'b'],
      period: ['daily', 'weekly'],
      metric: ['percent', 'difference'],
      point: ['low', 'market'],
    };
    expect(online).toMatchObject([old, { options }]);
    // The stream doesn't wait for the new movers to be saved, so the write needs time to finish.
    // The next load then finds them fresh and sends no request.
    await settle();
    expect([await load(3600), mockHttp.pending()]).toMatchObject([[{ options }], []]);
  });

  it('shows even expired movers when no new ones can be had', async () => {
    const old = toPriceMotionData({});
    // Saved for 60 seconds and read an hour later, so the entry itself has expired, unlike in the
    // test before.
    await TestBed.inject(CardsCache).saveMovers(old, { ttl: 60 });
    vi.setSystemTime(Date.now() + Time.HOUR);
    const loaded = record(service.loadPriceMotion());
    await settle();
    mockHttp.fail(MOVERS, 0);
    expect(loaded).toEqual([old, 'failed']);
  });

  it('keeps the filters of an open deck apart, all but the global ones', async () => {
    const current = record(query.selectSearchFiltersCurrent$);
    expect(await service.toggleSearchFiltersScope()).toBe('entity');
    // No deck is open yet, so despite the entity scope this filter lands in the store. It
    // reappears at the end, once the deck has closed.
    service.updateSearchFilters({ rarity: red });

    const earlier = openDeck();
    const deck = openDeck();
    // The handle of a replaced provider must do nothing; otherwise the updates below would miss
    // the deck.
    earlier.handle.unsubscribe();
    service.updateSearchFilters({ colors: red, types: red, unique: setting });
    // Null removes the filter, so its key is gone from the deck instead of holding null.
    service.updateSearchFilters({ types: null });
    expect(deck.filters.value).toEqual({ colors: red });
    expect(current.at(-1)).toEqual({ colors: red, unique: setting });

    deck.handle.unsubscribe();
    // The `unique` setting was made while the deck was open but went to the store, so it outlives
    // the deck.
    expect(current.at(-1)).toEqual({ rarity: red, unique: setting });
  });

  it('counts conditions and custom filters as active, but no settings', async () => {
    const active = record(service.areFiltersActive$());
    const strict = record(query.selectSearchFiltersActiveStrict$);
    const groups = service.getActiveFilterGroups$();
    const [general, advanced] = [record(groups.general$), record(groups.advanced$)];
    await settle();
    mockHttp.reply(ALLOWED, { doc: {} });

    service.updateSearchFilters({ name: setting });
    // An `enabled` stream that stays silent must not hold up the answer for the other filters.
    service.registerSearchFilter({ section: 'advanced', enabled: NEVER });
    service.registerSearchFilter({ section: 'general' });
    expect([active, strict]).toEqual([[false], [false]]);

    // Registering and leaving at once gives the true and false in the middle of `active` and at
    // the end of `advanced`.
    service.registerSearchFilter({ section: 'advanced', enabled: of(true) }).unsubscribe();
    service.updateSearchFilters({ colors: red });
    expect({ active, general, advanced }).toEqual({
      active: [false, true, false, true],
      general: [false, true],
      advanced: [false, true, false],
    });
  });

  it('resets every filter, also behind one that fails', () => {
    // Throws on the first call and returns undefined on the second. Both registrations share the
    // mock, so two calls mean that the error didn't stop the loop.
    const reset = vi.fn().mockImplementationOnce(() => JSON.parse('{'));
    const deck = openDeck();
    service.updateSearchFiltersScope('entity');
    service.updateSearchFilters({ colors: red, name: setting });
    service.registerSearchFilter({ reset });
    service.registerSearchFilter({ reset });

    service.resetSearchFilters();
    expect([deck.filters.value, query.getValue().search.filtersActive]).toEqual([{}, {}]);
    expect(reset).toHaveBeenCalledTimes(2);
  });

  it('hides a control for as long as any page asks for it', () => {
    const shown = record(service.getFilterVisibility$());
    // One page comes before the other has left.
    const deck = service.registerFilterVisibility('sort', false);
    // Both requests hide the same control. If the first to leave simply restored it, `sort` would
    // show while the second page still wants it hidden.
    const binder = service.registerFilterVisibility('sort', false);
    deck.unsubscribe();
    expect(shown.at(-1)).toEqual({ exact: true, sort: false, unique: true });
    binder.unsubscribe();
    expect(shown.at(-1)).toEqual({ exact: true, sort: true, unique: true });
  });

  it('loads featured cards anew only when they change', () => {
    // The leading empty deck has no featured card and must be skipped. 'ba' and 'ab' give the same
    // sorted ids, so the three lists lead to two loads.
    const decks = (ids: string) => [{}, ...[...ids].map((id) => ({ featuredCard: { id } }))];
    const loaded = record(service.loadFeaturedCards(from(['ba', 'ab', 'c'].map(decks))));
    expect(loaded).toEqual([['a', 'b'], ['c']]);
  });

  it('falls back from a sort mode that it lacks, and starts over on sign-out', async () => {
    await signIn();
    const modes = record(query.selectSortByMode$);
    service.updateSortByMode('set: a-z');
    // This mode is not among the allowed ones, so the stream returns to 'name'.
    service.updateSortByMode('date: added');
    service.updateMotionView({ period: 'weekly' });
    service.updateSearchFilters({ colors: red });
    expect(modes).toEqual(['name', 'set: a-z', 'name']);

    // The sort mode, the motion view and the filters have all been changed by now, so equality
    // with the initial state shows that each was reset.
    TestBed.inject(AuthService).removeAuthenticated();
    await settle();
    expect(query.getValue()).toEqual(CARDS_INITIAL_STATE);
  });
});
