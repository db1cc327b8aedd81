import { type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Subject, tap } from 'rxjs';
import { WebStorage } from '#platform';
import { Time } from '#util';

const KEY = 'catalogue';
const HEADER = 'quivane-catalogue';

/**
 * Knows how long the back end has served its catalogue. After a change from the sample to the real
 * cards, what was stored before is outdated, however young it is: names, sets and made-up prices.
 */
@Service()
export class ServedCatalogue {
  private readonly storage = inject(WebStorage);
  private readonly changes = new Subject<void>();
  readonly changed$ = this.changes.asObservable();
  /** The catalogue of what this tab shows. Another tab may be the first to note a change. */
  private shown = this.last().name;

  /** For how many milliseconds it has been served; infinite while no change is known. */
  age(): number {
    return Time.ageOf(this.last().since);
  }

  note(name: string): void {
    if (name !== this.last().name) this.storage.set(KEY, { name, since: Date.now() });
    if (name === this.shown) return;
    this.shown = name;
    this.changes.next();
  }

  /** Earlier versions noted nothing, and may have stored cards of the sample. */
  private last(): { name: string; since?: number } {
    return this.storage.get(KEY) ?? { name: 'sample' };
  }
}

/** Heeds the name of the catalogue that our back end sends with each answer. */
export const noteCatalogue: HttpInterceptorFn = (request, next) => {
  const catalogue = inject(ServedCatalogue);
  return next(request).pipe(
    tap((event) => {
      const name = event instanceof HttpResponse && event.headers.get(HEADER);
      if (name) catalogue.note(name);
    }),
  );
};
