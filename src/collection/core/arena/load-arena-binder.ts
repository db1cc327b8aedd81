/*
 * Turns the user's primary Arena account into a binder, going from the account to its collection
 * by way of the cache.
 */
import type { Injector } from '@angular/core';
import { defaultIfEmpty, filter, map, type Observable, of, switchMap } from 'rxjs';
import { indexify } from '#cards/core';
import { ArenaAccountService, ArenaCollectionService } from '#decks/core';
import { Numbers } from '#util';
import { CollectionCache } from '../population';
import type { Binder } from '../records';
import { createArenaBinder } from './arena-binder';

/** The collection of the user's first account in Arena; null without an account. */
export function loadArenaBinder(injector: Injector): Observable<Binder | null> {
  const ofAccount = (accountId: string) => {
    // Nothing is requested yet: this stream is handed to the cache unsubscribed. An empty list of
    // cards is truthy and passes the filter, so it still gives a binder.
    const fetched$ = injector
      .get(ArenaCollectionService)
      .getCollection(accountId)
      .pipe(
        map(({ doc }) => doc?.cards),
        // A failed request is not worth caching.
        filter(Boolean),
        map((cards) =>
          cards.map((card) => ({ ...card, quantity: Numbers.ensureInteger(card.quantity) })),
        ),
        map((entries) => createArenaBinder(accountId, indexify(entries))),
      );
    // A stream that ends without a value becomes an empty binder that keeps its account id, which
    // sets it apart from the null for no account.
    return injector
      .get(CollectionCache)
      .loadArenaBinder$(accountId, fetched$)
      .pipe(defaultIfEmpty(createArenaBinder(accountId)));
  };
  return injector
    .get(ArenaAccountService)
    .getArenaAccountPrimary()
    .pipe(switchMap(({ doc }) => (doc?.arenaUserId ? ofAccount(doc.arenaUserId) : of(null))));
}
