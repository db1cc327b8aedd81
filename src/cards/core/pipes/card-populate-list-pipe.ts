/*
 * Turns a list of references into a stream of completed cards. The cards come from the given
 * population or else from `CardPopulater`, `populateCards` joins them to the references, and
 * defaults fill in last. Each emission of the source yields a whole new list.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import type { Nil } from '#util';
import { CardPopulater } from '../database/card-populater';
import type { Card, CardLike } from '../records';
import { populateCards } from '../search/card-refs';
import type { CardListPopulationOptions } from './card-population-options';

/** Completes references with their cards. Those whose card is unknown are left out. */
@Pipe({ name: 'cardPopulateList' })
export class CardPopulateListPipe implements PipeTransform {
  private readonly populater = inject(CardPopulater);

  transform<Ref extends CardLike>(
    refs: readonly (Ref | Nil)[] | Nil,
    options?: CardListPopulationOptions<Ref>,
  ): Observable<(Ref & Card)[]> {
    const { property: tracked = 'id', populate, retainRefKeys, defaultValues } = options ?? {};
    const property = tracked === 'refId' ? 'id' : tracked;
    // One card at hand is enough to stop the request for the whole list, so references that the
    // population doesn't cover are left out, not fetched.
    const atHand = Object.values(options?.population ?? {});
    const cards$ =
      populate === false || atHand.length
        ? of(atHand)
        : this.populater.populate(
            refs?.map((ref) => ref?.[property]),
            { property },
          );

    return cards$.pipe(
      map((population) => populateCards<Ref>(property, refs, { population, retainRefKeys })),
      map((cards) =>
        defaultValues ? cards.map((card) => ({ ...defaultValues, ...card })) : cards,
      ),
    );
  }
}
