/*
 * Supplies the search options with the state of the finish filter. The filter, and the switch that
 * extends it to search results, live in the collection's query store and are read here as signals,
 * so this component keeps no copy of them.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import {
  CollectionSearchOptionsComponent,
  QuantityFilterOptionsComponent,
} from '#collection/components/filters';
import { CollectionService, FINISH_FILTERS } from '#collection/core';
import { signalOf } from '#platform';
import { ChoiceComponent } from '#ui';
import { SortRowComponent } from '../sort-row-component';
import type { BinderView } from './binder-view';

/** The rows that the binder view lends to the search options. */
@Component({
  selector: 'app-binder-search-options',
  imports: [
    ChoiceComponent,
    CollectionSearchOptionsComponent,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    IonToggle,
    QuantityFilterOptionsComponent,
    SortRowComponent,
  ],
  templateUrl: './binder-search-options-component.html',
  styles: '.faded { --ion-item-color: var(--q-text-2) }',
  host: { class: 'q-option-rows' },
})
export class BinderSearchOptionsComponent {
  readonly view = input.required<BinderView>();

  protected readonly collection = inject(CollectionService);
  /**
   * Only the names go to the template. They keep the order of FINISH_FILTERS, so a position in
   * this list is also a position there.
   */
  protected readonly finishes = FINISH_FILTERS.map(({ name }) => name);
  protected readonly finish = signalOf(this.collection.query.selectFinishFilter$);
  /**
   * While the binder is edited, the finish filter narrows the rows only if this is set. A locked
   * binder applies the filter either way.
   */
  protected readonly inResults = signalOf(this.collection.query.selectFinishFilterInSearchResults$);

  constructor() {
    addIcons({ close });
  }
}
