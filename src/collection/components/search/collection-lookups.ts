import { inject, Service } from '@angular/core';
import { combineLatest, map, type Observable } from 'rxjs';
import type { Card } from '#cards/core';
import { CollectionIndexAnalyzer, DeckIndexAnalyzer, OwnedCardsService } from '#collection/core';
import { OwnedCopies } from './owned-copies';

/** The collection lookups that the catalogue pages need. Reach them through `fromCollection`. */
@Service()
export class CollectionLookups {
  private readonly binders = inject(CollectionIndexAnalyzer);
  private readonly decks = inject(DeckIndexAnalyzer);
  private readonly owned = inject(OwnedCardsService);

  /** The owned ids as one search value, built once for each change of the collection. */
  ownedIds$(...wanted: Parameters<OwnedCardsService['getCollectedIds$']>): Observable<string> {
    return this.owned.getCollectedIds$(...wanted).pipe(map((ids) => [...ids].sort().join(',')));
  }

  /** The owned copies of the cards. Without `exact`, other printings are found too. */
  copiesOf$(cards: readonly Card[], { exact }: { exact: boolean }): Observable<OwnedCopies> {
    // Asked for twice, an entry would be found and counted twice.
    const asked = [...new Map(cards.map((one) => [exact ? one.id : one.oracle_id, one])).values()];
    return combineLatest([
      this.binders.findAllCollected$(asked, { exact }),
      this.decks.findAllCollected$(asked, { exact }),
    ]).pipe(map(([inBinders, inDecks]) => new OwnedCopies(inBinders, inDecks)));
  }
}
