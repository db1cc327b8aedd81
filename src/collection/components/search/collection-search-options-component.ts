/*
 * Gives its template the modes and places that a search of the user's own cards can have, with the
 * current choice of each as a signal. The choices are read from the query's streams, while
 * `catalogue` is the service through which they are changed. The component keeps no state of its
 * own.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToggle } from '@ionic/angular/ion-toggle';
import {
  CardsQuery,
  CardsService,
  COLLECTION_SEARCH_IN_MODES,
  COLLECTION_SEARCH_MODES,
} from '#cards/core';
import { AccessService } from '#core';
import { ChoiceComponent } from '#ui';

/** The rows of "Search my cards", which a page lends to the search options. */
@Component({
  selector: 'qv-collection-search-options',
  imports: [ChoiceComponent, IonItem, IonLabel, IonToggle],
  templateUrl: './collection-search-options-component.html',
  host: { class: 'q-option-rows' },
})
export class CollectionSearchOptionsComponent {
  private readonly query = inject(CardsQuery);
  private readonly access = inject(AccessService);

  protected readonly catalogue = inject(CardsService);
  protected readonly modes = COLLECTION_SEARCH_MODES;
  protected readonly places = COLLECTION_SEARCH_IN_MODES;
  protected readonly mode = toSignal(this.query.selectCollectionSearchMode$);
  protected readonly place = toSignal(this.query.selectCollectionSearchInMode$);
  /**
   * Undefined until the access check first answers, which a plain truth test takes as no access.
   */
  protected readonly canAccessDeckInventory = toSignal(
    this.access.can$(this.access.actions.decks.USE_AS_INVENTORY),
  );
}
