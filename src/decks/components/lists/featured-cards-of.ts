import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, type Observable } from 'rxjs';
import { type Card, CardsService } from '#cards/core';

/** The icons of decks or binders by card id, fetched together. Needs an injection context. */
export function featuredCardsOf(
  lists$: Observable<readonly { featuredCard?: { id: string } | null }[]>,
): Signal<ReadonlyMap<string | undefined, Card>> {
  const cards$ = inject(CardsService).loadFeaturedCards(lists$);
  return toSignal(cards$.pipe(map((cards) => new Map(cards.map((card) => [card.id, card])))), {
    initialValue: new Map<string, Card>(),
  });
}
