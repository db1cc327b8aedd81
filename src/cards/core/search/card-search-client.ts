/*
 * Turns calls about cards, sets, synergies and prices into requests to the back end and shapes the
 * replies. Card searches meet in one private method that splits the options into URL parameters
 * and conditions for the body. Calls that read several pages go through `allPages`, which picks
 * the page size and stops when enough has come. Whether a failure becomes an empty answer or
 * reaches the caller is decided in each public method by the error handler it adds, so the private
 * request methods other than `getDoc` let errors through.
 */
import { Service } from '@angular/core';
import { catchError, concatMap, from, map, type Observable, of, reduce, switchMap } from 'rxjs';
import {
  ApiUtil,
  type DocResult,
  emptyDocResult,
  emptyPageResult,
  getLimit,
  type PagedResult,
  queryText,
  readAllPages,
  requireContent,
  type RequestPath,
  type RequestQuery,
  RestApi,
} from '#core';
import { Arrays, equal, type Nil, Numbers, shareDistinct, Uuids } from '#util';
import { type AllowedValues, QueryParser, searchConditions, type SearchOptions } from '../query';
import type { Card, CardSet } from '../records';
import {
  createRef,
  createRefs,
  fetchAndPopulate,
  fetchAndPopulateById,
  populateCards,
  type Refs,
  selectProperties,
} from './card-refs';
import type {
  CardPriceTrends,
  CardReply,
  CardSearchRequest,
  CardSetDictionary,
  CardSynergy,
  MoversAndShakers,
  PowerSynergyScores,
  QuickSearchValue,
  SearchPage,
  SynergySearchOptions,
} from './card-replies';
import { CardsServiceAddress } from './cards-module';
import { Paginator } from './paginator';
import type { RefPopulationOptions } from './ref-population-options';
import { synergyQuery } from './synergy-query';

/**
 * Larger limits are spread over several pages of this size.
 */
const MAX_PAGE_SIZE = 500;
/**
 * The codes travel in the URL, so this also bounds its length.
 */
const SETS_PER_REQUEST = 50;

/** The options that travel in the URL, in this order. All others are conditions. */
const SEARCH_CONTROLS = ['unique', 'only', 'select', 'sort'];
/**
 * `sort` isn't among these, so a sort given to such a search is sent as a condition in the body.
 */
const DATED_CONTROLS = ['unique', 'only', 'select', 'date'];

/** `limit` is how many are wanted in all; `force` reads on to the last page. */
export interface AllPagesOptions {
  limit?: number;
  force?: boolean;
}

/**
 * The cards area of the back end. Searches and single cards never fail: they log the failure and
 * answer with nothing. Reference data (sets, allowed values, movers) fails to its caller.
 */
@Service()
export class CardSearchClient {
  private readonly api = new RestApi(CardsServiceAddress);
  private readonly parser = new QueryParser();

  /**
   * Called through the client, these two get the client as `this`, so they must not rely on being
   * called on the parser.
   */
  readonly parseQuery = this.parser.parseQuery;
  readonly parseFilters = this.parser.parseFilters;
  readonly createRef = createRef;
  readonly createRefs = createRefs;
  readonly selectProperties = selectProperties;
  readonly populateCards = populateCards;

  getPaginator(): Paginator {
    // Pages come through `getCardsPost`, so the paginator sees a failed page as an empty, marked
    // one and not as a stream error.
    return new Paginator((page, options) => this.getCardsPost(page, options));
  }

  getQueryParser(): QueryParser {
    // The same parser that `parseQuery` and `parseFilters` come from, not a new one.
    return this.parser;
  }

  parsePreferences(
    preferences: { filters?: { cards?: { preferOriginal?: boolean | Nil } | Nil } | Nil } | Nil,
  ): SearchOptions {
    const prefersOriginal = preferences?.filters?.cards?.preferOriginal;
    // The false values are real conditions: they exclude reprints and variations. Without the
    // preference, the empty object adds nothing to the options it is merged into.
    return prefersOriginal ? { reprint: false, variation: false, lang: 'en' } : {};
  }

  getCardsPost(page = 1, options: SearchOptions = {}): Observable<SearchPage> {
    return this.search('', page, options, SEARCH_CONTROLS).pipe(orFailedPage('getCards'));
  }

  getCardSingle(options: SearchOptions = {}): Observable<DocResult<Card>> {
    const page = this.getCardsPost(1, { ...options, limit: 1 });
    // A failed search and one without a match both end as a null `doc`.
    return page.pipe(map((reply) => ({ doc: reply?.docs?.[0] ?? null })));
  }

  /** The cards of as many pages as `limit` needs; none at all if one of the pages fails. */
  getAllCards(options: SearchOptions & AllPagesOptions = {}): Observable<Card[]> {
    // A missing or zero limit still throws at the call, before this handler is in place.
    return this.walkCards(options).pipe(orNone());
  }

  /** Like `getAllCards`, but a failed or short listing fails, so that it can't pass for empty. */
  requireAllCards(options: SearchOptions & AllPagesOptions = {}): Observable<Card[]> {
    return this.walkCards(options, { strict: true });
  }

  getAllCardsById(ids: readonly string[] | Nil, options?: SearchOptions): Observable<Card[]> {
    return this.allWith('id', ids, options);
  }

  allByProperty(
    idLists: Observable<readonly string[] | Nil>,
    options: SearchOptions & { property: string },
  ): Observable<Card[]> {
    // A new list of ids cancels the request still running for the previous one, so late replies
    // can't overwrite newer cards.
    return idLists.pipe(
      switchMap((ids) => this.allWith(options.property, ids, options)),
      shareDistinct(equal),
    );
  }

  getCard(setCode: string, number: string, name?: string | Nil): Observable<CardReply> {
    // The path goes as separate parts, so each is encoded by itself: "Fire // Ice" travels as
    // Fire%20%2F%2F%20Ice and adds no levels to the path.
    return this.getDoc(['cards', setCode, number, name ?? ''], 'getCard');
  }

  getCardById(id: string | Nil): Observable<CardReply> {
    // Text that is no UUID, such as "../sets", is answered here and never becomes part of a path.
    // This reply isn't marked as failed, since no request was made.
    if (!id || !Uuids.isUUID(id)) return of(emptyDocResult());
    return this.getDoc(['cards', id.trim()], 'getCardById');
  }

  getCardsRandom(count = 1): Observable<Card[]> {
    if (!count) return of([]);
    return this.api
      .get<Card[]>(['cards', 'random'], { query: { sample: count } })
      .pipe(catchError(ApiUtil.handleError<Card[]>('getRandomCards', [])));
  }

  getRecommendedCards(
    oracleIds: readonly string[],
    formats?: readonly string[] | Nil,
    page = 1,
    options: SearchOptions = {},
  ): Observable<SearchPage> {
    // An empty list of formats is left out entirely, not sent as an empty restriction.
    const body = { w: oracleIds, ...(formats?.length ? { formats } : {}) };
    return this.search('recommendation', page, options, DATED_CONTROLS, body).pipe(
      orFailedPage('getRecommendedCards'),
    );
  }

  getRecentlyAddedCards(page = 1, options: SearchOptions = {}): Observable<PagedResult<Card>> {
    // Unlike in the other searches, false and empty values are dropped first, so `reprint: false`
    // does not restrict this listing.
    const filled = Object.fromEntries(Object.entries(options).filter(([, value]) => value));
    return this.search('recent', page, filled, DATED_CONTROLS);
  }

  getCardSynergies(
    key: string,
    options: SynergySearchOptions = {},
  ): Observable<SearchPage<CardSynergy>> {
    // The key is normalized before it enters the path, so " ABC" and "abc" ask for the same thing.
    const path = ['cards', key.trim().toLowerCase(), 'synergy', 'query'];
    return this.searchSynergies(path, options).pipe(orFailedPage('getCardSynergies'));
  }

  getSynergies(options: SynergySearchOptions = {}): Observable<SearchPage<CardSynergy>> {
    const path = ['cards', 'synergy', 'query'];
    return this.searchSynergies(path, options).pipe(orFailedPage('getSynergies'));
  }

  /** The query text of both synergy searches, with its question mark. */
  getSynergyQuery(options: SynergySearchOptions = {}): string {
    // Built by the same `synergyQuery` that the requests use, so the text can't drift from what is
    // sent.
    return `?${queryText(synergyQuery(options))}`;
  }

  saveSynergy(synergy: CardSynergy): Observable<DocResult<CardSynergy>> {
    return this.api
      .post<DocResult<CardSynergy>>(['cards', 'synergy'], synergy)
      .pipe(catchError(ApiUtil.handleError('saveSynergy', emptyDocResult())));
  }

  getPowerAndSynergy(
    cards: readonly { oracle_id: string; quantity?: number }[],
    options: { formats?: string | readonly string[] } = {},
  ): Observable<DocResult<PowerSynergyScores>> {
    // `cards` comes last, so nothing in the options can replace it.
    return this.api.post(['cards', 'synergy-power'], { ...options, cards });
  }

  getMoversAndShakers({ populate = false } = {}): Observable<DocResult<MoversAndShakers>> {
    // A false `populate` is turned into null, which keeps the parameter out of the URL.
    return this.api
      .get<DocResult<MoversAndShakers>>(['cards', 'movers'], {
        query: { populate: populate || null },
      })
      .pipe(requireContent('doc'));
  }

  getPriceTrendsPost(
    ids: readonly string[],
    page = 1,
    options?: { limit?: number },
  ): Observable<SearchPage<CardPriceTrends>> {
    // Fetches a single page and sends the ids as given; `requirePriceTrends` is the one that
    // removes repeats.
    return this.requestTrends(ids, page, getLimit(options)).pipe(orFailedPage('getCards'));
  }

  getPriceTrends(
    ids: readonly string[],
    options: AllPagesOptions = {},
  ): Observable<CardPriceTrends[]> {
    return this.requirePriceTrends(ids, options).pipe(orNone());
  }

  /** Like `getPriceTrends`, but a failed request fails, so that it can't pass for no history. */
  requirePriceTrends(
    ids: readonly string[],
    options: AllPagesOptions = {},
  ): Observable<CardPriceTrends[]> {
    // Done once, outside the page callback, so every page is asked for with the same list.
    const distinct = [...new Set(ids)];
    return allPages(options, 'price trends', (page, limit) =>
      this.requestTrends(distinct, page, limit),
    );
  }

  getAllowedValues(): Observable<DocResult<AllowedValues>> {
    return this.api
      .get<DocResult<AllowedValues>>(['cards', 'allowed_values'])
      .pipe(requireContent('doc'));
  }

  getQuickSearchValues(): Observable<{ docs: QuickSearchValue[] }> {
    return this.api
      .get<{ docs: QuickSearchValue[] }>(['cards', 'quick_search_values'])
      .pipe(requireContent('docs'));
  }

  getSets(): Observable<{ docs: CardSet[] }> {
    return this.api.get<{ docs: CardSet[] }>(['cards', 'sets']).pipe(requireContent('docs'));
  }

  getSetByCode(code: string | Nil): Observable<DocResult<CardSet>> {
    // Trimmed and put in lower case, then encoded as one path part: " M21?x" is sent as m21%3Fx.
    return this.api.get(['cards', 'sets', code?.trim().toLowerCase() ?? '']);
  }

  getSetDictionary(codes: readonly (string | Nil)[] | Nil): Observable<CardSetDictionary> {
    // The runs go out one at a time, and the merged dictionary is emitted once, after the last: 51
    // codes make two requests. Without any codes, nothing is sent and the result is {}. If one run
    // fails, the whole result fails, so a partial dictionary is not passed on.
    return from(Arrays.chunk(codes?.filter(Boolean) ?? [], SETS_PER_REQUEST)).pipe(
      concatMap((run) =>
        this.api
          .get<DocResult<CardSetDictionary>>(['cards', 'sets', 'dictionary'], {
            query: { codes: run.join(',') },
          })
          .pipe(requireContent('doc')),
      ),
      reduce((merged: CardSetDictionary, { doc }) => ({ ...merged, ...doc }), {}),
    );
  }

  populateCard<Ref extends object>(
    key: keyof Card,
    ref: Ref | Nil,
    options?: RefPopulationOptions<Ref>,
  ): (Ref & Card) | undefined {
    return populateCards(key, [ref], options)[0];
  }

  /** Like `populateCards`, with the cards fetched unless `population` is a stream. */
  populateCards$<Ref extends object>(
    key: keyof Card,
    refs: Refs<Ref>,
    options: RefPopulationOptions<Ref> = {},
  ): Observable<(Ref & Card)[]> {
    // `getAllCards` answers a failure with no cards, so after a failed fetch the references go to
    // `onInvalidRef` as if their cards were unknown.
    return fetchAndPopulate((query) => this.getAllCards(query), key, refs, options);
  }

  populateCardsById$<Ref extends { id?: string | Nil }>(
    refs: Refs<Ref>,
    options: RefPopulationOptions<Ref> = {},
  ): Observable<(Ref & Card)[]> {
    // The arrow function keeps `this`, which would be lost if the method were passed by itself.
    return fetchAndPopulateById((query) => this.getAllCards(query), refs, options);
  }

  private search(
    endpoint: string,
    page: number,
    options: SearchOptions,
    controls: readonly string[],
    body?: Omit<CardSearchRequest, 'q'>,
  ): Observable<PagedResult<Card>> {
    // A deep copy, because the loop below deletes from `conditions` and the caller's object may be
    // frozen or in use elsewhere. `structuredClone` throws on functions, so options must be plain
    // data.
    const { limit, ...conditions } = structuredClone(options);
    const query: Record<string, RequestQuery[string]> = { page, limit: getLimit({ limit }) };
    for (const name of controls) {
      // Null keeps a parameter out of the URL, and `||` extends that to false and the empty
      // string: `unique: false` is not sent.
      query[name] = conditions[name] || null;
      // Whatever is left after the loop becomes a condition, so a control that stayed here would
      // be sent a second time in `q`.
      delete conditions[name];
    }
    const request: CardSearchRequest = { q: searchConditions(conditions), ...body };
    return this.api.post(['cards', endpoint], request, { query });
  }

  private walkCards(options: SearchOptions & AllPagesOptions, { strict = false } = {}) {
    // `force` is taken out because it only steers the reading; left in, it would reach the back
    // end as a condition.
    const { force, ...query } = structuredClone(options);
    // The `limit` handed to the callback is the page size, and it replaces the total that `query`
    // still carries.
    return allPages({ ...options, strict }, 'all cards', (page, limit) =>
      this.search('', page, { ...query, limit }, SEARCH_CONTROLS),
    );
  }

  private allWith(key: string, values: readonly string[] | Nil, options?: SearchOptions) {
    // Needed for more than saving a request: an empty list would mean a limit of 0, on which
    // `getAllCards` throws.
    if (!values?.length) return of<Card[]>([]);
    // The values form one condition, such as "id=shock,gone", with a limit of 2. Key and limit
    // come last so that the given options can't override them.
    return this.getAllCards({ ...options, [key]: values.join(','), limit: values.length });
  }

  private getDoc(path: RequestPath, label: string): Observable<CardReply> {
    // The mark separates a failed request from a reply whose `doc` is null because there is no
    // such card.
    return this.api
      .get<DocResult<Card>>(path)
      .pipe(catchError(ApiUtil.handleError<CardReply>(label, { doc: null, failed: true })));
  }

  private searchSynergies(path: RequestPath, options: SynergySearchOptions) {
    const query = synergyQuery(options);
    // The id lists go in the body, where they can be long. Those not given are undefined and
    // vanish when the body is written as JSON.
    const body = { w: options.withIds, we: options.withoutIds, r: options.requiredIds };
    return this.api.post<PagedResult<CardSynergy>>(path, body, { query });
  }

  private requestTrends(ids: readonly string[], page: number, limit: number) {
    const path = ['cards', 'movers', 'bulk'];
    return this.api.post<PagedResult<CardPriceTrends>>(path, { ids }, { query: { page, limit } });
  }
}

function orFailedPage<T>(label: string) {
  return catchError<PagedResult<T>, Observable<SearchPage<T>>>((error: unknown) => {
    // Carries the error along, so a caller can show the cause although the stream itself does not
    // fail.
    const page: SearchPage<T> = { ...emptyPageResult(), failed: true, error };
    return ApiUtil.handleError(label, page)(error);
  });
}

function orNone<T>() {
  // The error replaces the whole list, so pages read before it are lost too and the caller gets
  // [].
  return catchError<T[], Observable<T[]>>(ApiUtil.handleError<T[]>('getAllCards', []));
}

function allPages<T>(
  { limit, force, strict }: AllPagesOptions & { strict?: boolean },
  subject: string,
  requestPage: (page: number, size: number) => Observable<PagedResult<T>>,
): Observable<T[]> {
  const wanted = Numbers.ensureInteger(limit);
  // Thrown at once and not sent through the stream, so `catchError` in the callers doesn't see it.
  // It applies even with `force`, because the limit also sets the page size.
  if (wanted <= 0) throw new Error(`Must specify page limit to get ${subject}.`);
  const size = Math.min(wanted, MAX_PAGE_SIZE);
  // `wanted` only decides when to stop. A limit of 600 reads two pages of 500 and returns up to
  // 1000 entries; with `force`, Infinity is never reached, so reading goes on to the last page.
  return readAllPages((page) => requestPage(page, size), {
    strict,
    wanted: force ? Infinity : wanted,
  });
}
