import { NavigationEnd, type Router } from '@angular/router';
import { debounceTime, EMPTY, filter, map, type Observable, startWith, switchMap } from 'rxjs';
import type { SyncItem, SyncUI } from '#core';
import type { EntityQueryWithUI } from '#platform';
import { derive, equal } from '#util';

/**
 * Leads a page on whose deck or binder has come back under a new id, since it was deleted elsewhere
 * while it held edits. Other pages that name it, open or reached by Back, find it too.
 */
export function followRevivals<E extends SyncItem, U extends SyncUI<E>, S extends object>(
  query: EntityQueryWithUI<E, U, S>,
  router: Router,
): Observable<unknown> {
  const revived$ = derive(
    query.ui.select(({ entities }) => entities),
    (records) =>
      Object.values(records).flatMap(({ id, formerId }) => (formerId ? [{ id, formerId }] : [])),
    equal,
  );
  return revived$.pipe(
    switchMap((revived) => {
      if (!revived.length) return EMPTY;
      return router.events.pipe(
        filter((event) => event instanceof NavigationEnd),
        startWith(null),
        // The navigation that has just ended counts as the current one until then.
        debounceTime(0),
        map(() => revived),
      );
    }),
    map((revived) => {
      const url = revived
        .filter(({ formerId }) => !query.hasEntity(formerId))
        .reduce((text, { id, formerId }) => text.replaceAll(formerId, id), router.url);
      const isFree = !router.currentNavigation();
      return isFree && url !== router.url && router.navigateByUrl(url, { replaceUrl: true });
    }),
  );
}
