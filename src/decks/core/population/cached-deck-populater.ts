import { inject, Service } from '@angular/core';
import {
  concat,
  defaultIfEmpty,
  defer,
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  take,
  tap,
  throwError,
} from 'rxjs';
import type { Card } from '#cards/core';
import { equal, type Nil, Time } from '#util';
import type { DeckCard, DeckLike, PopulatedDeckCard } from '../records';
import { getCombinedZones } from '../rules';
import { timeOf } from '../stored-lists';
import { DeckPopulater } from './deck-populater';
import { DecksCache } from './decks-cache';
import type { Populated } from './populate-zones';

export interface PopulateDeckOptions {
  /** Cards to start from, in place of those cached for the deck. */
  population$?: Observable<readonly Card[] | Nil>;
  /** Older cards are refreshed; two days by default. */
  maxAgeMillis?: number;
  /** How long the populated deck is cached, in seconds. */
  deckCacheTTL?: number;
  /**
   * Delivers the deck without the printings that can't be found, instead of failing. Only for
   * display: never export, assess or write back such a deck.
   */
  allowPartial?: boolean;
}

export class MissingPrintingsError extends Error {
  override readonly name = 'MissingPrintingsError';

  constructor(readonly ids: readonly string[]) {
    super(`Could not locate some or all printings of the deck: ${JSON.stringify(ids)}`);
  }
}

const DEFAULT_MAX_AGE = 2 * Time.DAY;

/** Populates whole decks, starting from the cards that the deck was shown with the last time. */
@Service()
export class CachedDeckPopulater {
  private readonly populater = inject(DeckPopulater);
  private readonly cache = inject(DecksCache);

  /** The complete deck: at once if the cached cards make one, and again after stale ones were refreshed. */
  populate$<D extends DeckLike>(
    deck: D,
    options: PopulateDeckOptions = {},
  ): Observable<Populated<D>> {
    const since = this.cache.getClearings();
    const held$: Observable<readonly Card[] | Nil> =
      options.population$ ??
      this.cache.retrieve$(deck.id).pipe(map((cached) => referencesOf(cached)));
    return held$.pipe(
      take(1),
      defaultIfEmpty(null),
      switchMap((held) => this.populateFrom(deck, held ?? [], { ...options, since })),
    );
  }

  private populateFrom<D extends DeckLike>(
    deck: D,
    held: readonly Card[],
    {
      maxAgeMillis = DEFAULT_MAX_AGE,
      deckCacheTTL,
      allowPartial,
      since,
    }: PopulateDeckOptions & { since: number },
  ): Observable<Populated<D>> {
    const wanted = [...new Set(referencesOf(deck).map(({ id }) => id))];
    const lackingIn = (cards: readonly { id: string }[]) => {
      const found = new Set(cards.map(({ id }) => id));
      return wanted.filter((id) => !found.has(id));
    };
    const isComplete = (populated: Populated<D>) => !lackingIn(cardsOf(populated)).length;
    const join = (population: readonly Card[]) =>
      this.populater.populateZones(deck, { population });

    const fresh = held.filter(({ queried }) => Time.ageOf(queried) < maxAgeMillis);
    let latest = join(held);
    const atOnce$ = lackingIn(fresh).length ? of(latest) : EMPTY;
    const loaded$ = this.populater
      .populateDeck(deck, { population: fresh, loadMissing: true, maxAgeMillis })
      .pipe(
        // A stale card that could not be refreshed is still better than none.
        map((loaded) => (latest = join([...held, ...cardsOf(loaded)]))),
        filter(isComplete),
        tap((populated) => void this.cache.savePopulated(populated, { ttl: deckCacheTTL, since })),
      );
    const shortfall$ = defer(() => {
      if (isComplete(latest)) return EMPTY;
      return allowPartial
        ? of(latest)
        : throwError(() => new MissingPrintingsError(lackingIn(cardsOf(latest))));
    });

    const agesOf = (populated: Populated<D>) =>
      cardsOf(populated).map((card) => timeOf(card.queried));
    return concat(atOnce$.pipe(filter(isComplete)), loaded$, shortfall$).pipe(
      distinctUntilChanged<Populated<D>, number[]>(equal, agesOf),
    );
  }
}

function referencesOf<Entry extends DeckCard>(deck: DeckLike<Entry> | Nil): Entry[] {
  return getCombinedZones(deck, { includeFeaturedCard: true });
}

function cardsOf(deck: Populated<DeckLike>): PopulatedDeckCard[] {
  return referencesOf(deck);
}
