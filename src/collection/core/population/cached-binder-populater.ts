import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  concat,
  debounceTime,
  defaultIfEmpty,
  defer,
  groupBy,
  mergeMap,
  type Observable,
  of,
  Subject,
  switchMap,
  take,
  tap,
} from 'rxjs';
import { type Card, listify } from '#cards/core';
import { type Nil, Time } from '#util';
import type { Binder, Listed, PopulatedBinderEntry } from '../records';
import { BinderPopulater } from './binder-populater';
import { CollectionCache } from './collection-cache';

/** The records themselves are in the card database. Only their ages are of use here. */
type KnownCard = Pick<Card, 'id' | 'queried'>;

export interface PopulateEntriesOptions {
  /** The cards that the caller has at hand. They tell whether there is anything to wait for. */
  population$?: Observable<readonly KnownCard[] | Nil>;
  maxAgeMillis?: number;
  includeFeaturedCard?: boolean;
}

const MAX_AGE = 12 * Time.HOUR;
const SAVE_DELAY = 500;

/** Populates a binder's entries, and remembers for each binder how fresh its cards were. */
@Service()
export class CachedBinderPopulater {
  private readonly populater = inject(BinderPopulater);
  private readonly cache = inject(CollectionCache);
  private readonly saves = new Subject<{
    key: string;
    cards: readonly KnownCard[];
    since: number;
  }>();

  constructor() {
    this.saves
      .pipe(
        groupBy(({ key }) => key),
        mergeMap((saves$) => saves$.pipe(debounceTime(SAVE_DELAY))),
        takeUntilDestroyed(),
      )
      .subscribe(({ key, cards, since }) => {
        const known = cards.map(({ id, queried }) => ({ id, queried }));
        void this.cache.save(key, known, { since });
      });
  }

  /**
   * Populates the binder's cards. Unless all are known to be fresh, it first emits stale records.
   */
  readonly populateBinderCards$ = (
    binder: Binder,
    options?: PopulateEntriesOptions,
  ): Observable<PopulatedBinderEntry[]> =>
    defer(() => this.populate(binder, this.cache.getClearings(), options));

  private populate(
    binder: Binder,
    since: number,
    { population$, maxAgeMillis = MAX_AGE, includeFeaturedCard }: PopulateEntriesOptions = {},
  ): Observable<PopulatedBinderEntry[]> {
    const key = this.cache.getPopulationKey(binder.id);
    const wanted: Listed[] = listify(binder.cards);
    if (includeFeaturedCard && binder.featuredCard) {
      wanted.push({ ...binder.featuredCard, quantity: 0 });
    }

    const atOnce$ = this.populater.populateList$(wanted).pipe(take(1));
    const fresh$ = this.populater.populateList$(wanted, { loadMissing: true, maxAgeMillis }).pipe(
      tap((cards) => {
        if (cards.length === wanted.length) this.saves.next({ key, cards, since });
      }),
    );
    return (population$ ?? of(null)).pipe(
      take(1),
      defaultIfEmpty(null),
      switchMap((given) => (given?.length ? of(given) : this.cache.retrieve$<KnownCard[]>(key))),
      switchMap((known) => {
        const fresh = known?.filter(({ queried }) => Time.ageOf(queried) < maxAgeMillis) ?? [];
        return fresh.length < wanted.length ? concat(atOnce$, fresh$) : fresh$;
      }),
    );
  }
}
