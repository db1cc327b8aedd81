import { inject, Service } from '@angular/core';
import {
  defaultIfEmpty,
  defer,
  EMPTY,
  filter,
  finalize,
  firstValueFrom,
  map,
  type Observable,
  of,
  share,
  switchMap,
  tap,
} from 'rxjs';
import { AuthService, SyncState } from '#core';
import { equal, type Nil, Numbers, shareDistinct, Sort, Time } from '#util';
import { ArenaAccountService, ArenaDecksService } from '../arena';
import type { DeckChange } from '../card-lists';
import { DecksClient } from '../client';
import { DecksCache } from '../population';
import type { Deck, DeckBracketTag, DeckWinRecord } from '../records';
import { DECK_UI_DEFAULTS, DecksQuery, DecksStore, type DeckUI } from '../store';
import { updatedTimeOf } from '../stored-lists';
import { DeckSync } from '../sync';

export interface DeckLoadOptions {
  /** Asks the back end even for decks that the sync keeps current. */
  force?: boolean;
  /** Doesn't fetch a deck again within so many milliseconds, nor while a request for it is under way. */
  debounce?: number;
  /** Fails when a deck is neither found nor stored, with the request's error if there is one. */
  errorOnFail?: boolean;
  skipStorage?: boolean;
}

export interface DeckPurgeOptions {
  /** Fewer than this many old decks are kept. */
  maxEntries?: number;
  maxAgeMillis?: number;
}

const BRACKET_TAGS_KEY = 'decks_commander_bracket_tags';

/** The part of `DecksService` that brings decks into the store, and clears out those only looked at. */
@Service()
export class DeckLoader {
  private readonly auth = inject(AuthService);
  private readonly arenaAccounts = inject(ArenaAccountService);
  private readonly arenaDecks = inject(ArenaDecksService);
  private readonly cache = inject(DecksCache);
  private readonly client = inject(DecksClient);
  private readonly query = inject(DecksQuery);
  private readonly store = inject(DecksStore);
  private readonly sync = inject(DeckSync);
  /** The requests under way that a load with `debounce` joins, by user and ids. */
  private readonly requests = new Map<string, Observable<Deck[]>>();

  /** The deck now and after each change; nothing while there is no such deck. */
  readonly loadDeck = (
    id: string | Nil,
    options?: DeckLoadOptions,
  ): Observable<Deck | undefined> =>
    id ? this.loadDecks$([id], options).pipe(map(([deck]) => deck)) : EMPTY;

  /** Follows the stored decks, after fetching them unless the sync keeps them all current. */
  readonly loadDecks$ = (
    ids: readonly string[] | Nil,
    options: DeckLoadOptions = {},
  ): Observable<Deck[]> => {
    if (!ids?.length) return of([]);
    return defer(() => {
      if (!options.force && ids.every((id) => this.query.isUnderSync(id)))
        return this.query.selectMany(ids);
      return this.fetch(ids, options).pipe(
        switchMap((fetched) => this.follow(ids, fetched, options)),
      );
    }).pipe(shareDistinct<Deck[]>(equal));
  };

  /** Stores decks that came from outside. A stored deck with edits keeps them. */
  readonly storeDecks = (decks: readonly Deck[], ui?: Partial<DeckUI>): void =>
    this.sync.storeLoaded(decks, ui);

  readonly loadUserDecks = async (): Promise<void> => {
    await this.auth.ready();
    const userId = this.auth.getUserId();
    if (!userId) return;
    this.store.setLoading(true);
    try {
      await this.storeFrom(this.client.getAllUserDecks(userId), {});
    } finally {
      this.store.setLoading(false);
    }
  };

  readonly loadUserArenaDecks = (): Promise<void> => {
    const decks$ = defer(() => this.arenaAccounts.getArenaAccountPrimary()).pipe(
      switchMap(({ doc }) =>
        doc?.arenaUserId ? this.arenaDecks.getAllDecks(doc.arenaUserId) : of([]),
      ),
    );
    return this.storeFrom(decks$, { syncState: SyncState.Disabled });
  };

  readonly loadDeckWinRate = async (id: string): Promise<DeckWinRecord> => {
    const record = (await firstValueFrom(this.client.getWinRate(id)))?.doc;
    if (!record || ![record.wins, record.losses, record.draws].every(Numbers.isNumeric)) {
      return { ...DECK_UI_DEFAULTS.record };
    }
    this.store.updateDeckUI(id, { record });
    return record;
  };

  /** Newest first. */
  readonly loadDeckChanges = (id: string): Observable<DeckChange[]> =>
    this.client.getAllDeckChanges(id);

  readonly loadBracketTags$ = (): Observable<DeckBracketTag[]> => {
    // A failed request is answered with an empty list, which must not be kept for a day.
    const reply$ = this.client.getBracketTags().pipe(filter((reply) => reply?.docs?.length > 0));
    return this.cache.loadAny$(BRACKET_TAGS_KEY, reply$).pipe(
      map(({ docs }) => docs),
      defaultIfEmpty([]),
    );
  };

  /** Removes the oldest of the decks that were opened once and can be fetched again. */
  readonly purgeLRU = async ({
    maxEntries = 20,
    maxAgeMillis = Time.WEEK,
  }: DeckPurgeOptions = {}): Promise<void> => {
    // Until it is known who is signed in, the user's own decks pass for other people's.
    await this.sync.ready();
    const candidates = this.query.getIdle(maxAgeMillis).filter((deck) => !this.mayBeOnlyCopy(deck));
    const ids = Sort.desc(candidates, updatedTimeOf)
      .slice(Math.max(maxEntries - 1, 0))
      .map(({ id }) => id);
    this.store.remove(ids);
    for (const id of ids) await this.cache.removePopulated(id);
  };

  private fetch(ids: readonly string[], options: DeckLoadOptions): Observable<Deck[]> {
    const { debounce, skipStorage } = options;
    const isDue = (id: string) =>
      !debounce || Time.ageOf(this.query.getEntity(id)?.queried) > debounce;
    const request$ = defer(() => {
      const due = ids.filter(isDue);
      return debounce ? this.joinRequest(due) : this.request(due);
    });
    return this.sync
      .fetchItems(ids, request$, options)
      .pipe(tap((decks) => skipStorage || this.storeDecks(decks)));
  }

  private request(ids: string[]): Observable<Deck[]> {
    return this.sync
      .requestItems(ids)
      .pipe(map((decks) => decks.map((deck) => ({ ...deck, queried: new Date() }))));
  }

  private joinRequest(ids: string[]): Observable<Deck[]> {
    const key = JSON.stringify([this.auth.getUserId(), ids]);
    const joined = this.requests.get(key);
    if (joined) return joined;
    const request$ = this.request(ids).pipe(
      finalize(() => this.requests.delete(key)),
      share(),
    );
    this.requests.set(key, request$);
    return request$;
  }

  private follow(
    ids: readonly string[],
    fetched: Deck[],
    { force, errorOnFail, skipStorage }: DeckLoadOptions,
  ): Observable<Deck[]> {
    const unstored = new Map(skipStorage ? fetched.map((deck) => [deck.id, deck]) : []);
    if (force && unstored.size) return of(fetched);

    const absent = ids.filter((id) => !unstored.has(id) && !this.query.hasEntity(id));
    if (errorOnFail && absent.length) {
      throw new Error(
        `Could not locate some or all requested decks by ID: ${JSON.stringify(absent)}`,
      );
    }
    // Decks that were kept out of the store would otherwise vanish with the store's first list.
    const current = () => ids.flatMap((id) => unstored.get(id) ?? this.query.getEntity(id) ?? []);
    return this.query.selectMany(ids).pipe(map(current));
  }

  private async storeFrom(request$: Observable<Deck[]>, ui: Partial<DeckUI>): Promise<void> {
    await firstValueFrom(
      this.sync.fetchForUser(request$).pipe(tap((decks) => this.storeDecks(decks, ui))),
    );
  }

  /** Outside the sync, a deck that is listed as the user's or has their edits exists nowhere else. */
  private mayBeOnlyCopy(deck: Deck): boolean {
    return (
      this.query.mayEdit(deck) &&
      (!this.query.getSyncState(deck.id) || this.sync.writer.hasEdits(deck.id))
    );
  }
}
