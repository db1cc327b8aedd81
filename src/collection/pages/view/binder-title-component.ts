/*
 * Shows the binder's name as the page's heading. Whoever may edit the binder gets a button that
 * opens the edit pane, while others get plain text. Both branches read the name from the view, so
 * a rename appears without further work here.
 */
import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { create, listCircleOutline } from 'ionicons/icons';
import type { BinderView } from './binder-view';

/** The binder's name, which for its owner opens the details. */
@Component({
  selector: 'app-binder-title',
  imports: [IonIcon],
  template: `
    @if (view().canEdit()) {
      <button type="button" title="Edit details" (click)="view().mode.openEditPane()">
        <ion-icon name="create" aria-hidden="true" />
        <span class="q-cut" dir="auto">{{ view().name() }}</span>
        @if (view().binder()?.inventoryEnabled) {
          <ion-icon name="list-circle-outline" aria-hidden="true" />
        }
      </button>
    } @else {
      <span class="q-cut" dir="auto">{{ view().name() }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      min-width: 0;
      color: var(--q-name);
      font-family: var(--q-font-name);
      font-weight: var(--q-weight-name);
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--q-2);
      min-width: 0;
      min-height: var(--q-control);
      padding: 0;
      background: none;
      color: inherit;
      font: inherit;
      cursor: pointer;
    }
    ion-icon {
      flex: none;
      color: var(--q-text-2);
      font-size: 16px;
    }
  `,
  host: { role: 'heading', 'aria-level': '1' },
})
export class BinderTitleComponent {
  /**
   * Being required, this input cannot be read in the constructor, where it is not yet bound. The
   * template reads it later.
   */
  readonly view = input.required<BinderView>();

  constructor() {
    // The template finds these icons by name, and listCircleOutline is known there as
    // "list-circle-outline".
    addIcons({ create, listCircleOutline });
  }
}
