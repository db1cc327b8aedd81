import { inject, Service } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { catchError, type Observable, of, switchMap, timer } from 'rxjs';
import { FirstPage } from './first-page';

/** Loads a route ahead of its first visit, after the milliseconds in its data's `preload`. */
@Service()
export class DelayedPreloadingStrategy implements PreloadingStrategy {
  private readonly firstPage = inject(FirstPage);

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const preload: unknown = route.data?.['preload'];
    if (!preload) return of(null);
    const delay = parseInt(String(preload), 10);
    // On a slow line the page may still be waiting for its own data, which goes first.
    const due$ = timer(delay).pipe(switchMap(() => this.firstPage.isComplete));
    const loading = delay > 0 ? due$.pipe(switchMap(load)) : load();
    // A failure would end all preloading. The visit, if it comes, tries again and reports it.
    return loading.pipe(catchError(() => of(null)));
  }
}
