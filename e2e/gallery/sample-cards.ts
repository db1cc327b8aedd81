/*
 * Wraps one card request in a signal that is empty until the response arrives.
 */
import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { type Card, CardSearchClient } from '#cards/core';

/** The first cards of the back end's catalogue. */
export function sampleCards(limit: number): Signal<Card[]> {
  // Both inject and toSignal need an injection context, so call this from a field initializer or a
  // constructor.
  const cards$ = inject(CardSearchClient).getCardsPost(1, { limit });
  return toSignal(cards$.pipe(map(({ docs }) => docs)), { initialValue: [] });
}
