/*
 * Shows one item in the dialog and passes its taps on to the field. Whether it is ticked or
 * disabled, and its text, are derived from the field's signals, so a row follows a change made
 * anywhere, such as selecting all.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { checkmarkCircle, createOutline, radioButtonOff, trashOutline } from 'ionicons/icons';
import type { SelectableComponent } from './selectable-component';

/** One item of a select box's dialog. Its buttons stand beside it, and work when it is disabled. */
@Component({
  selector: 'qv-selectable-row',
  imports: [IonButton, IonIcon, IonItem, IonLabel, NgTemplateOutlet],
  templateUrl: './selectable-row-component.html',
  styleUrl: './selectable-row-component.css',
})
export class SelectableRowComponent<T> {
  readonly field = input.required<SelectableComponent<T>>();
  readonly item = input.required<T>();
  readonly line = input(false);

  protected readonly selected = computed(() => this.field().isItemSelected(this.item()));
  protected readonly disabled = computed(() => this.field().isItemDisabled(this.item()));
  protected readonly text = computed(() => this.field().formatItem(this.item()));
  /**
   * Handed to the page's item templates, and rebuilt when the item or its tick changes.
   */
  protected readonly context = computed(() => ({
    item: this.item(),
    isItemSelected: this.selected(),
  }));

  constructor() {
    addIcons({ checkmarkCircle, createOutline, radioButtonOff, trashOutline });
  }

  protected select(event: Event): void {
    // The space bar would scroll the list as well.
    event.preventDefault();
    // A disabled item needs no check here, because the field ignores the tap.
    this.field().select(this.item());
  }

  protected save(): void {
    // The item must be pending before the panel is asked for, so that its form starts with this
    // item and not an earlier one. The event follows, when both are in place.
    this.field().setItemToAdd(this.item());
    this.field().showAddItemTemplate();
    this.field().onSaveItem.emit({ item: this.item() });
  }
}
