import { inject, Service } from '@angular/core';
import { filter, map, Subject } from 'rxjs';
import { type CardListCard, listify } from '#cards/core';
import { DecksQuery, getCombinedZones } from '#decks/core';
import type { CardVersionChange } from '../population';
import { CollectionQuery } from '../store';

/**
 * Between the page of a card and the binder or deck behind it: tells the one what the other holds,
 * and the other that a different printing was picked. It reads only the stores, so that the page
 * of a card does not have to load the services of binders and decks.
 */
@Service()
export class CardVersionChangeService {
  private readonly changes = new Subject<CardVersionChange>();

  readonly versionChanged$ = this.changes.asObservable();

  /** The oracle id of each entry of the active binder. */
  readonly binderOracleIds$ = inject(CollectionQuery)
    .selectActive()
    .pipe(
      filter(Boolean),
      map(({ cards }) => listify(cards).map(({ oracle_id }) => oracle_id)),
    );

  /** The oracle id of each entry of the active deck. */
  readonly deckOracleIds$ = inject(DecksQuery)
    .selectActive()
    .pipe(
      filter(Boolean),
      map((deck) => getCombinedZones(deck).map(({ oracle_id }) => oracle_id)),
    );

  emitVersionChanged(current: CardListCard, next: CardListCard): void {
    this.changes.next({ current, next });
  }
}
