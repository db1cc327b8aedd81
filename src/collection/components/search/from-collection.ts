import type { Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import type { CollectionLookups } from './collection-lookups';

/** Asks the user's binders and decks, whose code stays out of a page's first load. */
export function fromCollection<T>(
  injector: Injector,
  ask: (lookups: CollectionLookups) => Observable<T>,
): Observable<T> {
  return defer(() => import('./collection-lookups')).pipe(
    switchMap(({ CollectionLookups }) => ask(injector.get(CollectionLookups))),
  );
}
