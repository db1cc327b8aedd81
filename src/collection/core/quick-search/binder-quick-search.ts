import { ErrorHandler, inject, Service } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import type { CardLike } from '#cards/core';
import { type ListMatch, searchLists } from '#decks/core';
import type { Nil } from '#util';
import type { Binder } from '../records';
import { indexFindStored, sumQuantities } from '../rules';
import { CollectionQuery } from '../store';

export interface BinderQuickSearchResult {
  id: string;
  /**
   * The binder, without entries unless the caller gave the binders. For display only, never to be
   * stored.
   */
  binder: Binder | (Omit<Binder, 'cards'> & { cards: null });
  matches: ListMatch[];
  /** For a binder that was found through a card: its copies of that card. */
  quantity?: number;
}

export interface BinderQuickSearchOptions {
  /** The binders to search. Defaults to the active binders, and follows their changes. */
  binders?: readonly Binder[] | Nil;
  /** The cards that the card search found for the same term. */
  cards?: readonly CardLike[] | Nil;
  limit?: number | Nil;
}

/** Finds binders as the user types: by name, description, tags and type, or by a card they hold. */
@Service()
export class BinderQuickSearch {
  private readonly query = inject(CollectionQuery);
  private readonly errors = inject(ErrorHandler);

  getQuickSearchResults(
    term: string | Nil,
    options: BinderQuickSearchOptions = {},
  ): Observable<BinderQuickSearchResult[]> {
    const binders$: Observable<readonly Binder[]> = options.binders
      ? of(options.binders)
      : this.query.selectActiveBinders$;
    return binders$.pipe(
      map((binders) => {
        try {
          return search(term, binders, options);
        } catch (error) {
          this.errors.handleError(error);
          return [];
        }
      }),
    );
  }
}

function search(
  term: string | Nil,
  binders: readonly Binder[],
  { binders: given, cards, limit }: BinderQuickSearchOptions,
): BinderQuickSearchResult[] {
  const hits = searchLists(term, binders, {
    limit,
    fieldsOf: ({ name, description, tags, type }) => ({
      name: [name],
      description: [description],
      tags: tags ?? [],
      type: [type],
    }),
    findHeld: (binder) => {
      const card = cards?.find((one) => indexFindStored(binder.cards, one).length);
      const quantity = sumQuantities(indexFindStored(binder.cards, card));
      return card && { name: card.name, location: binder.type, quantity };
    },
  });
  return hits.map(({ list, matches, held }) => ({
    id: list.id,
    binder: given ? list : { ...list, cards: null },
    matches,
    ...(held && { quantity: held.quantity }),
  }));
}
