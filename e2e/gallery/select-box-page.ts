/*
 * Shows the select box in five set-ups: a searchable multiple choice bound to a form model, a
 * single choice with a disabled item, an editable word list, a list that grows as it scrolls, and
 * a disabled box. The first four take their items from one generated array or from a short list of
 * words. The codes chosen in the first box are printed in the output element at the end, so the
 * page's state can be read from the DOM.
 */
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { SelectableModule } from '#ui';

const TYPES = ['Core', 'Expansion', 'Masters'];
/**
 * Name and type both follow index % 3, so a name belongs to one type: index 4 gives code s4, name
 * "Small Fires 4" and type Expansion. The index in the code keeps all 600 codes distinct.
 */
const SETS = Array.from({ length: 600 }, (_, index) => ({
  code: `s${index}`,
  name: `${['Ninth Door', 'Small Fires', 'Starling'][index % 3]} ${index}`,
  type: TYPES[index % 3],
}));

@Component({
  imports: [FormsModule, IonButton, IonItem, IonLabel, SelectableModule],
  template: `
    <ion-item>
      <ion-label
        >Sets
        <p>Any of these editions</p></ion-label
      >
      <qv-selectable
        slot="end"
        placeholder="Select"
        itemValueField="code"
        itemTextField="name"
        groupValueField="type"
        isMultiple
        canSearch
        canClear
        hasVirtualScroll
        isSelectAllButtonEnabled
        shouldStoreItemValue
        [items]="sets"
        [(ngModel)]="codes"
      >
        <ng-template selectableItemEndTemplate let-item="item">[{{ item.code }}]</ng-template>
      </qv-selectable>
    </ion-item>
    <ion-item>
      <ion-label>Latest set</ion-label>
      <qv-selectable
        slot="end"
        itemValueField="code"
        itemTextField="name"
        groupValueField="type"
        [items]="few"
        [disabledItems]="few.slice(1, 2)"
        [value]="few[0]"
      />
    </ion-item>
    <ion-item>
      <ion-label>Words</ion-label>
      <qv-selectable
        #box
        slot="end"
        placeholder="Enter text"
        isMultiple
        canAddItem
        canSaveItem
        canDeleteItem
        [grid]="6"
        [(items)]="words"
      >
        <ng-template selectableAddItemTemplate let-item="item">
          <ion-button (click)="box.addItem('haste'); box.hideAddItemTemplate()"
            >Save {{ item }}</ion-button
          >
        </ng-template>
      </qv-selectable>
    </ion-item>
    <ion-item>
      <ion-label>Pages</ion-label>
      <qv-selectable
        slot="end"
        placeholder="Select"
        itemTextField="name"
        hasInfiniteScroll
        [items]="paged()"
        (onInfiniteScroll)="paged.set(sets.slice(0, paged().length + 30))"
      />
    </ion-item>
    <ion-item>
      <ion-label>Currency</ion-label>
      <qv-selectable slot="end" placeholder="Set default currency" disabled />
    </ion-item>
    <output>{{ codes().join(' ') }}</output>
  `,
  styles: ':host { flex: 1 }',
})
export default class SelectBoxPage {
  protected readonly sets = SETS;
  /**
   * Holds s0 to s6. In the template slice(1, 2) disables s1 alone, and few[0] makes s0 the chosen
   * value.
   */
  protected readonly few = SETS.slice(0, 7);
  /**
   * Each scroll event replaces this with a slice 30 items longer: 30, 60, 90 and so on. At 600 the
   * slice stops growing, because slice clamps its end to the array's length.
   */
  protected readonly paged = signal(SETS.slice(0, 30));
  /**
   * Typed as strings because the box stores the code field of an item and not the whole item.
   */
  protected readonly codes = signal<string[]>([]);
  protected readonly words = signal(['flying', 'trample', 'ward']);
}
