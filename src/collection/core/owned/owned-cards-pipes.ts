import { inject, Pipe, type PipeTransform } from '@angular/core';
import { identity, map, type Observable, of, switchMap } from 'rxjs';
import type { CardLike } from '#cards/core';
import type { Nil } from '#util';
import {
  type CollectionIndexResult,
  type CollectionIndexTotals,
  filterIndexResult,
} from './collection-index-result';
import { NeedsService } from './needs-service';
import type { MatchOptions } from './result-lookups';

export interface OwnedCardsOptions extends MatchOptions {
  /** Joins the entries with their card records. */
  populate?: boolean;
}

type Totals$ = Observable<CollectionIndexTotals>;

/** Picks one card's part out of each collection index result of a stream. */
@Pipe({ name: 'ownedCards' })
export class OwnedCardsPipe implements PipeTransform {
  private readonly needs = inject(NeedsService);

  /** @param zone Leaves out the entries that were found for another zone of the deck. */
  transform(
    card: CardLike | Nil,
    result$: Observable<CollectionIndexResult | Nil> | Nil,
    { zone, exact, populate }: OwnedCardsOptions & { zone?: string | Nil } = {},
  ): Totals$ {
    const predicate = (entry: CardLike) => !zone || !entry.zone || entry.zone === zone;
    return this.needs
      .filterIndexResult$(result$ ?? of(null), card, { exact, predicate })
      .pipe(populate ? switchMap((totals) => this.needs.populateIndexResult$(totals)) : identity);
  }
}

/** The card's entries in the binders. */
@Pipe({ name: 'ownedCollectionCards' })
export class OwnedCollectionCardsPipe implements PipeTransform {
  private readonly needs = inject(NeedsService);

  transform(card: CardLike | Nil, { exact, populate }: OwnedCardsOptions = {}): Totals$ {
    return toTotals(this.needs, this.needs.getOwnedCards(card && [card], { exact }), populate);
  }
}

/** The card's entries in the decks that count as inventory. */
@Pipe({ name: 'ownedDeckCards' })
export class OwnedDeckCardsPipe implements PipeTransform {
  private readonly needs = inject(NeedsService);

  /** @param sourceId A deck to leave out: the one that is open. */
  transform(
    card: CardLike | Nil,
    { exact, populate, sourceId }: OwnedCardsOptions & { sourceId?: string | Nil } = {},
  ): Totals$ {
    const result$ = this.needs.getOwnedDeckCards(card && [card], {
      exact,
      predicate: ({ id }) => id !== sourceId,
    });
    return toTotals(this.needs, result$, populate);
  }
}

function toTotals(
  needs: NeedsService,
  result$: Observable<CollectionIndexResult>,
  populate: boolean | undefined,
): Totals$ {
  return result$.pipe(
    populate ? switchMap((result) => needs.populateIndexResult$(result)) : identity,
    map((result) => filterIndexResult(result)),
  );
}
