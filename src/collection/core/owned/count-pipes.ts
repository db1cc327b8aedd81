import { Pipe, type PipeTransform } from '@angular/core';
import type { CardLike } from '#cards/core';
import type { Nil } from '#util';
import type { BinderType } from '../records';
import { sumQuantities } from '../rules';
import type {
  CollectionIndexResult,
  CollectionIndexTotals,
  NeedsResult,
} from './collection-index-result';
import {
  entriesOfCard,
  filterResultToCard,
  getCollectedQuantity,
  getNeededQuantity,
  type MatchOptions,
} from './result-lookups';

type Result = Partial<CollectionIndexResult> | Nil;

/** The card's copies in one bucket of a result; among the haves by default. */
@Pipe({ name: 'indexCount' })
export class IndexCountPipe implements PipeTransform {
  transform(card: CardLike | Nil, result: Result, options?: MatchOptions & { type?: BinderType }) {
    return sumQuantities(entriesOfCard(result?.[options?.type ?? 'haves'], card, options));
  }
}

@Pipe({ name: 'indexFilter' })
export class IndexFilterPipe implements PipeTransform {
  transform(card: CardLike | Nil, result: Result, options?: MatchOptions): CollectionIndexTotals {
    return filterResultToCard(result, card, options);
  }
}

/** The card's quantity in one list of the needs; by default what is missing and wanted together. */
@Pipe({ name: 'neededCards' })
export class NeededCardsPipe implements PipeTransform {
  transform(
    card: CardLike | Nil,
    needs: Partial<NeedsResult> | Nil,
    options?: { type?: keyof NeedsResult },
  ): number {
    return getNeededQuantity(needs, card, options?.type);
  }
}

/** The owned copies of the very printing, over several results. */
@Pipe({ name: 'ownedCardsTotal' })
export class OwnedCardsTotalPipe implements PipeTransform {
  transform(card: CardLike | Nil, results: readonly Result[] | Nil): number {
    return getCollectedQuantity(card, results);
  }
}
