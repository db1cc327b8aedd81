import {
  defer,
  distinctUntilChanged,
  filter,
  map,
  merge,
  type Observable,
  of,
  switchMap,
  tap,
  type Unsubscribable,
} from 'rxjs';
import { Registrations } from './registrations';

export type FilterSection = 'general' | 'advanced';

/** A page's own control, which counts and is cleared with the search filters. */
export interface CustomSearchFilter {
  section?: FilterSection;
  enabled?: Observable<boolean>;
  reset?(): void;
}

/** The custom filters of the pages that are open. */
export class CustomSearchFilters {
  private readonly filters = new Registrations<CustomSearchFilter>();

  register(custom: CustomSearchFilter): Unsubscribable {
    return this.filters.add(custom);
  }

  /** Whether any filter is enabled, or any of the section. */
  selectActive(section?: FilterSection): Observable<boolean> {
    return this.filters.all$.pipe(
      switchMap((all) => anyEnabled(all.filter((one) => !section || one.section === section))),
    );
  }

  reset(): void {
    for (const custom of this.filters.getAll()) {
      try {
        custom.reset?.();
      } catch (error) {
        console.error('Could not reset custom filter', custom, error);
      }
    }
  }
}

export function anyEnabled(filters: readonly CustomSearchFilter[]): Observable<boolean> {
  return anyTrue(filters.flatMap(({ enabled }) => enabled ?? []));
}

/** A stream that has said nothing yet counts as false, and holds up none of the others. */
export function anyTrue(flags: Observable<boolean>[]): Observable<boolean> {
  return defer(() => {
    const latest = flags.map(() => false);
    let listening = false;
    const changes$ = flags.map((flag$, index) => flag$.pipe(tap((on) => (latest[index] = on))));
    // The first answer comes once all have been asked, so that it doesn't begin with a false "no".
    const asked$ = defer(() => of((listening = true)));
    return merge(...changes$, asked$).pipe(
      filter(() => listening),
      map(() => latest.some(Boolean)),
      distinctUntilChanged(),
    );
  });
}
