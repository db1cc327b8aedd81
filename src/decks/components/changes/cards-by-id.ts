import { computed, inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { map, switchMap } from 'rxjs';
import { type Card, CardPopulater } from '#cards/core';
import { equal } from '#util';

/**
 * The cards of some printing ids, loaded again when the ids change. Undefined until the first
 * answer. Call it in an injection context.
 */
export function cardsById(ids: () => string[]): Signal<Map<string, Card> | undefined> {
  const populater = inject(CardPopulater);
  return toSignal(
    toObservable(computed(ids, { equal })).pipe(
      switchMap((wanted) => populater.populate(wanted)),
      map((cards) => new Map(cards.map((card) => [card.id, card]))),
    ),
  );
}
