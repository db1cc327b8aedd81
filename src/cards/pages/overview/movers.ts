import { inject } from '@angular/core';
import { catchError, type Observable, of, switchMap } from 'rxjs';
import {
  type Card,
  CardSearchClient,
  CardsService,
  type PriceMotionData,
  type PriceMover,
} from '#cards/core';

export type Mover = PriceMover & Card;

export const MOVERS_ROUTE = ['cards', 'price-motion'];

const SHOWN_MOVERS = 9;

/** The week's largest changes of market price, up or down. */
export function largestMoves({ categories }: Pick<PriceMotionData, 'categories'>): PriceMover[] {
  const movers = categories['interests']?.['weekly']?.['difference']?.['market'] ?? [];
  return [...movers]
    .sort((a, b) => Math.abs(b.difference) - Math.abs(a.difference))
    .slice(0, SHOWN_MOVERS);
}

/** The top movers with their cards; empty on failure. Needs an injection context. */
export function topMovers$(): Observable<Mover[]> {
  const client = inject(CardSearchClient);
  return inject(CardsService)
    .loadPriceMotion()
    .pipe(
      switchMap((data) => client.populateCards$('id', largestMoves(data))),
      catchError(() => of([])),
    );
}
