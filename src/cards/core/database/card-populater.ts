import { ErrorHandler, inject, Service } from '@angular/core';
import {
  catchError,
  concat,
  concatMap,
  concatWith,
  defer,
  filter,
  firstValueFrom,
  from,
  fromEvent,
  identity,
  map,
  merge,
  NEVER,
  type Observable,
  of,
  race,
  Subject,
  switchMap,
  takeUntil,
  timer,
  toArray,
} from 'rxjs';
import { ApiUtil, ServedCatalogue } from '#core';
import { Arrays, type Nil, TaskQueue, Threads, Time } from '#util';
import type { SearchOptions } from '../query';
import { type Card, CardUpdater } from '../records';
import { type CardReply, CardSearchClient } from '../search';
import { CardCacheQuery } from './card-cache-query';
import { CardMemory, coordinateKey } from './card-memory';
import type { CardPopulateOptions } from './card-populate-options';
import { PopulationContext } from './population-context';

/** How many stored cards are processed before yielding to the UI thread. */
const CARDS_PER_TURN = 2000;

/** As many as a page of the reply holds, since each page's request names all cards again. */
const CARDS_PER_REQUEST = 500;

/** A busy device takes seconds to start a worker. After this long the back end is asked too. */
const DATABASE_PATIENCE = 500;

const REQUIRED_FIELDS = ['all_parts', 'prices', 'purchase_uris', 'rulings', 'keywords'] as const;
const IDENTITY_FIELDS = [
  'collector_number',
  'finishes',
  'id',
  'name',
  'oracle_id',
  'set_code',
] as const;

/** A printing's set code and collector number. */
export interface CardPlace {
  set_code?: string | Nil;
  collector_number?: string | Nil;
  name?: string | Nil;
}

/**
 * The one source of full card records. It answers from memory, then from the database on the
 * device, and asks the back end only for the rest. No failure on the way fails a lookup that
 * is not strict.
 */
@Service()
export class CardPopulater {
  static readonly REQUIRED_FIELDS = REQUIRED_FIELDS;
  static readonly SELECTED_FIELDS = [...REQUIRED_FIELDS, 'annotations'] as const;
  static readonly VERIFY_FIELDS = [...REQUIRED_FIELDS, ...IDENTITY_FIELDS] as const;

  readonly query = inject(CardCacheQuery);
  private readonly client = inject(CardSearchClient);
  private readonly catalogue = inject(ServedCatalogue);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly memory = new CardMemory();
  private readonly requestedRetries = new Subject<void>();
  private readonly turns = new TaskQueue();

  /**
   * Tells everything that shows cards to ask again for those that could not be loaded: when the user
   * tries again, in whichever list or panel, when the device is back online, and when the back end
   * serves another catalogue.
   */
  readonly retries$: Observable<unknown> = merge(
    this.requestedRetries,
    fromEvent(window, 'online'),
    this.catalogue.changed$,
  );

  constructor() {
    void this.query.ready();
  }

  retry(): void {
    this.requestedRetries.next();
  }

  /** The cards that exist for the identifiers, in no particular order; again if some were stale. */
  populate(
    identifiers?: readonly (string | Nil)[] | Nil,
    options: CardPopulateOptions = {},
  ): Observable<Card[]> {
    const { property = 'id', searchOptions, localOnly } = options;
    return defer(() => {
      const remembered: Card[] = [];
      const unknown: string[] = [];
      for (const identifier of new Set(identifiers)) {
        if (!identifier) continue;
        const card = searchOptions ? undefined : this.memory.get(identifier);
        if (card) remembered.push(card);
        else unknown.push(identifier);
      }
      if (!unknown.length) return this.refreshed(remembered, options);

      return from(this.readStored(unknown, property, searchOptions)).pipe(
        switchMap(({ stored, missing }) => {
          const local = remembered.concat(stored);
          if (!missing.length || localOnly) return this.refreshed(local, options);
          return this.fetchAll(property, missing, options).pipe(
            switchMap((fetched) =>
              this.refreshed(local, options).pipe(map((cards) => cards.concat(fetched))),
            ),
          );
        }),
      );
    });
  }

  /** Emits the card or null, and emits again after refreshing a stale record. */
  get(identifier: string | Nil, options: CardPopulateOptions = {}): Observable<Card | null> {
    if (!options.property || options.property === 'id') return this.getId(identifier, options);
    return this.populate([identifier], options).pipe(map(first));
  }

  getId(id: string | Nil, options: CardPopulateOptions = {}): Observable<Card | null> {
    if (!id) return of(null);
    return this.getOne(
      id,
      () => this.query.findOneById(id),
      () => this.client.getCardById(id),
      options,
    );
  }

  getCoord(place: CardPlace | Nil, options: CardPopulateOptions = {}): Observable<Card | null> {
    const { set_code, collector_number, name } = place ?? {};
    if (!set_code || !collector_number) return of(null);
    return this.getOne(
      coordinateKey({ set_code, collector_number }),
      () => this.query.findOneBySetcodeCollectorNumber(set_code, collector_number),
      () => this.client.getCard(set_code, collector_number, name),
      options,
    );
  }

  /** Remembers and stores those of the cards that are full records. It never fails. */
  async put(cards: readonly (Card | Nil)[] | Nil): Promise<void> {
    const queried = new Date();
    const copies = this.filter(cards).map((card) => {
      const price_motion = card.price_motion ?? this.memory.get(card.id)?.price_motion;
      return { ...card, queried, ...(price_motion && { price_motion }) };
    });
    if (!copies.length) return;
    this.memory.put(copies);
    await this.attempt('Failed to update Card Database', () => this.query.put(copies));
  }

  filter<T extends Partial<Card>>(
    cards: T | readonly (T | Nil)[] | Nil,
    { keep = 'populated' }: { keep?: 'populated' | 'unpopulated' } = {},
  ): T[] {
    const list = [cards].flat() as (T | Nil)[];
    return list.filter(
      (card): card is T => !!card && this.isPopulated(card) !== (keep === 'unpopulated'),
    );
  }

  /** Whether a card is a full record, as opposed to a search hit with only some of the fields. */
  isPopulated(card: Partial<Card> | Nil): boolean {
    return CardPopulater.VERIFY_FIELDS.every((field) => card?.[field]);
  }

  context(): PopulationContext {
    return new PopulationContext(this);
  }

  /** Trims the memory to the cards used last. Each card counts once for each of its three keys. */
  clearInMemoryCacheLRU(keep = 10_000): void {
    this.memory.keepLatest(keep);
  }

  clearInMemoryCache({ maxAgeMillis }: { maxAgeMillis?: number } = {}): void {
    this.memory.forget(maxAgeMillis ? olderThan(maxAgeMillis) : () => true);
  }

  private getOne(
    key: string,
    read: () => Promise<Card | undefined>,
    request: () => Observable<CardReply>,
    options: CardPopulateOptions,
  ): Observable<Card | null> {
    const answer = (card: Card | undefined) => {
      if (card) return this.refreshed([CardUpdater.update(card)], options);
      return options.localOnly ? of([]) : this.fetchOne(request(), options);
    };
    return defer(() => {
      const remembered = this.memory.get(key);
      if (remembered) return answer(remembered);
      const reading = this.attempt('Failed to access Card Database', read);
      const early$ = options.localOnly ? NEVER : this.fetchIfSlow(reading, request);
      return race(from(reading).pipe(switchMap(answer)), early$);
    }).pipe(map(first));
  }

  /** Gives a card or stays silent: offline, the database is worth any wait. */
  private fetchIfSlow(reading: Promise<unknown>, request: () => Observable<CardReply>) {
    return timer(DATABASE_PATIENCE).pipe(
      takeUntil(reading),
      switchMap(() => this.fetchOne(request())),
      filter((cards) => cards.length > 0),
      concatWith(NEVER),
    );
  }

  private async readStored(
    identifiers: string[],
    property: NonNullable<CardPopulateOptions['property']>,
    conditions?: SearchOptions,
  ): Promise<{ stored: Card[]; missing: string[] }> {
    const found = await this.attempt('Failed to query Card Database', () =>
      this.query.findById(identifiers, property, conditions),
    );
    const stored: Card[] = [];
    const answered = new Set<string | undefined>();
    for (const run of Arrays.chunk(found ?? [], CARDS_PER_TURN)) {
      const cards = CardUpdater.update(run);
      this.memory.put(cards);
      for (const card of cards) answered.add(card[property]);
      stored.push(...cards);
      if (run.length === CARDS_PER_TURN) await Threads.yield();
    }
    return { stored, missing: identifiers.filter((identifier) => !answered.has(identifier)) };
  }

  /**
   * The cards at once and, if some are too old, once more with those fetched anew. Without a highest
   * age only the cards of a former catalogue are too old, and then the second answer is the only one.
   */
  private refreshed(
    cards: Card[],
    { localOnly, maxAgeMillis }: CardPopulateOptions,
  ): Observable<Card[]> {
    this.memory.touch(cards);
    if (localOnly) return of(cards);
    const isStale = olderThan(Math.min(maxAgeMillis || Infinity, this.catalogue.age()));
    const stale = new Map(cards.filter(isStale).map((card) => [card.id, card]));
    if (!stale.size) return of(cards);

    const ids = [...stale.keys()];
    const refresh = defer(() =>
      ids.length === 1 ? this.fetchOne(this.client.getCardById(ids[0])) : this.fetchAll('id', ids),
    ).pipe(
      map((fetched) => {
        // Offline nothing comes, and an old card is better than none.
        const latest = new Map([...stale, ...fetched.map((card) => [card.id, card] as const)]);
        return [...cards.filter((card) => !stale.has(card.id)), ...latest.values()];
      }),
    );
    return maxAgeMillis ? concat(of(cards), refresh) : refresh;
  }

  private fetchAll(
    property: keyof Card,
    values: string[],
    { searchOptions, strict }: CardPopulateOptions = {},
  ): Observable<Card[]> {
    if (values.length > CARDS_PER_REQUEST && !searchOptions) {
      return this.fetchMany(property, values, strict);
    }
    const query = {
      ...searchOptions,
      [property]: values.join(','),
      limit: values.length,
      select: CardPopulater.SELECTED_FIELDS,
      unique: property,
    };
    const request = strict ? this.client.requireAllCards(query) : this.client.getAllCards(query);
    return request.pipe(map((cards) => this.received(cards)));
  }

  /**
   * Large lookups take turns, page by page, and skip what another one has just fetched: a new
   * device asks for all cards of a binder twice at once, to show them and to value them.
   */
  private fetchMany(property: keyof Card, values: string[], strict = false): Observable<Card[]> {
    const started = Date.now();
    const isNew = ({ queried }: Card) => Time.ageOf(queried) <= Date.now() - started;
    const fetchPage = async (page: string[]) => {
      const latest = page.flatMap((value) => this.memory.get(value) ?? []);
      const known = new Map(latest.filter(isNew).map((c) => [c[property], c]));
      const missing = page.filter((value) => !known.has(value));
      if (!missing.length) return [...known.values()];
      const fetched = await firstValueFrom(this.fetchAll(property, missing, { strict: true }));
      return [...known.values(), ...fetched];
    };
    return from(Arrays.chunk(values, CARDS_PER_REQUEST)).pipe(
      concatMap((page) => this.turns.run(() => fetchPage(page))),
      // A failed page ends the lookup, which keeps the cards of those before it.
      strict ? identity : catchError(ApiUtil.handleError<Card[]>('getAllCards', [])),
      toArray(),
      map((pages) => pages.flat()),
    );
  }

  private fetchOne(
    request: Observable<CardReply>,
    { strict }: CardPopulateOptions = {},
  ): Observable<Card[]> {
    return request.pipe(
      map((reply) => {
        if (strict && reply?.failed) throw new Error('The request for the card failed.');
        return this.received(reply?.doc ? [reply.doc] : []);
      }),
    );
  }

  private received(fetched: Card[]): Card[] {
    const cards = CardUpdater.update(fetched);
    void this.put(cards);
    return cards;
  }

  private async attempt<T>(complaint: string, work: () => Promise<T>): Promise<T | undefined> {
    try {
      return await work();
    } catch (error) {
      console.error(complaint, error);
      this.errorHandler.handleError(error);
      return undefined;
    }
  }
}

function first(cards: Card[]): Card | null {
  return cards[0] ?? null;
}

function olderThan(maxAge: number): (card: Card) => boolean {
  return ({ queried }) => Time.ageOf(queried) > maxAge;
}
