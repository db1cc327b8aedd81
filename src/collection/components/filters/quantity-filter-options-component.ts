import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import {
  CollectionQuery,
  CollectionService,
  QUANTITY_FILTER_OPERATORS,
  QUANTITY_FILTERS,
} from '#collection/core';
import { ChoiceComponent } from '#ui';
import { type Nil, Numbers } from '#util';

/** The rows of the filter on owned copies, which a page lends to the search options. */
@Component({
  selector: 'qv-quantity-filter-options',
  imports: [ChoiceComponent, IonButton, IonIcon, IonInput, IonItem, IonLabel, IonToggle],
  templateUrl: './quantity-filter-options-component.html',
  host: { class: 'q-option-rows' },
})
export class QuantityFilterOptionsComponent {
  /** Offers to apply the filter to the search results of a binder that is being edited. */
  readonly inSearchResults = input(false, { transform: booleanAttribute });

  protected readonly binders = inject(CollectionService);
  protected readonly filter = toSignal(inject(CollectionQuery).selectQuantityFilterState$);
  protected readonly modes = QUANTITY_FILTERS.map(({ name }) => name);
  protected readonly operators = QUANTITY_FILTER_OPERATORS.map(({ value }) => value);

  constructor() {
    addIcons({ close });
  }

  protected operatorText(this: void, operator: string): string {
    return QUANTITY_FILTER_OPERATORS.find(({ value }) => value === operator)?.name ?? operator;
  }

  /** An emptied field is on its way to another number, and changes nothing yet. */
  protected updateValue(text: string | Nil): void {
    if (text) this.binders.updateBinderQuantityValue(Numbers.ensureInteger(text));
  }
}
