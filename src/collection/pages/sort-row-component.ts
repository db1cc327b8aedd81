/*
 * Offers the card order as a row among other settings. The current mode is read from the
 * collection's query and a choice is written through the collection service, so the row keeps no
 * copy that could fall out of step.
 */
import { Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { sortModeText } from '#cards/components';
import { BINDER_CARD_SORT_MODES, CollectionService } from '#collection/core';
import { signalOf } from '#platform';
import { ChoiceComponent } from '#ui';

/** The setting of the order in which all binders show their cards. */
@Component({
  selector: 'app-sort-row',
  imports: [ChoiceComponent, IonItem, IonLabel],
  template: `
    <ion-item class="choosing" lines="none" (click)="choice.open($event)">
      <ion-label>
        Sort cards by
        <p>Choose how cards are sorted in binders.</p>
      </ion-label>
      <qv-choice
        #choice
        slot="end"
        label="Binder sort mode"
        placeholder="Sort by"
        header="Sort cards by"
        [options]="modes"
        [textOf]="textOf"
        [value]="mode()"
        (chosen)="collection.updateSortByMode($event, { delay: 300 })"
      />
    </ion-item>
  `,
  host: { class: 'q-option-rows' },
})
export class SortRowComponent {
  /**
   * Not private, because the template calls `updateSortByMode` on it directly.
   */
  protected readonly collection = inject(CollectionService);
  protected readonly modes = BINDER_CARD_SORT_MODES;
  /**
   * Handed to the choice as a function, not called here, so that the choice can derive the text of
   * each mode itself.
   */
  protected readonly textOf = sortModeText;
  protected readonly mode = signalOf(this.collection.query.selectSortByMode$);
}
