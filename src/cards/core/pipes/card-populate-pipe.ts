/*
 * Turns one reference into a stream of its completed card. A missing reference gives the defaults
 * alone, a card at hand is merged at once, and otherwise `CardPopulater` is asked and
 * `populateCards` does the merge.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { getOwn, type Nil } from '#util';
import { CardPopulater } from '../database/card-populater';
import type { Card, CardLike } from '../records';
import { populateCards } from '../search/card-refs';
import type { CardPopulationOptions } from './card-population-options';

/** Completes a reference with its card. The stream gives `undefined` for a card that is unknown. */
@Pipe({ name: 'cardPopulate' })
export class CardPopulatePipe implements PipeTransform {
  private readonly populater = inject(CardPopulater);

  transform<Ref extends CardLike>(
    ref: Ref,
    options?: CardPopulationOptions<Ref>,
  ): Observable<(Ref & Card) | undefined>;
  transform<Ref extends CardLike>(
    ref: Ref | Nil,
    options?: CardPopulationOptions<Ref>,
  ): Observable<CardLike | undefined>;
  transform<Ref extends CardLike>(
    ref: Ref | Nil,
    options?: CardPopulationOptions<Ref>,
  ): Observable<CardLike | undefined> {
    const { population, property = 'id', retainRefKeys, defaultValues } = options ?? {};
    if (!ref) return of({ ...defaultValues });

    const key = ref[property];
    const atHand = key && getOwn(population, key);
    // The reference is spread last, so all its own fields win here. `retainRefKeys` plays no part
    // on this path, unlike on the fetched one below.
    if (atHand) return of({ ...atHand, ...defaultValues, ...ref });

    // `populateCards` works on lists, so the reference is wrapped in one and the first result
    // taken. An unknown card leaves that list empty, which is how `undefined` comes about.
    const refs = [{ ...defaultValues, ...ref }];
    return this.populater
      .get(key, { property })
      .pipe(
        map(
          (card) =>
            populateCards<Ref>(property, refs, { population: card && [card], retainRefKeys })[0],
        ),
      );
  }
}
