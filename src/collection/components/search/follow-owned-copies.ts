import { ErrorHandler, inject, Injector, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, filter, type Observable, switchMap } from 'rxjs';
import type { Card } from '#cards/core';
import { fromCollection } from './from-collection';
import { OwnedCopies } from './owned-copies';

/**
 * The owned copies of the latest cards, kept current as binders and decks change. The former answer
 * stands until the next is in, so that the counts don't blink with each page.
 */
export function followOwnedCopies(
  wanted$: Observable<{ cards: readonly Card[]; exact: boolean }>,
): Signal<OwnedCopies> {
  const injector = inject(Injector);
  const errors = inject(ErrorHandler);
  const copies$ = wanted$.pipe(
    filter(({ cards }) => cards.length > 0),
    switchMap(({ cards, exact }) =>
      fromCollection(injector, (lookups) => lookups.copiesOf$(cards, { exact })).pipe(
        catchError((error: unknown) => {
          errors.handleError(error);
          return EMPTY;
        }),
      ),
    ),
  );
  return toSignal(copies$, { initialValue: new OwnedCopies() });
}
