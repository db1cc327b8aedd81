/*
 * Shows an icon button whose accessible label contains the given name, and hands each click to the
 * parent. What the click opens is the parent's business.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ellipsisHorizontal, ellipsisVertical } from 'ionicons/icons';

/** The menu button at the end of a set's or a preconstructed deck's row. */
@Component({
  selector: 'app-row-actions-button',
  imports: [IonButton, IonIcon],
  template: `
    <ion-button
      fill="clear"
      [attr.aria-label]="'Actions for ' + name()"
      (click)="clicked.emit($event)"
    >
      <ion-icon
        slot="icon-only"
        aria-hidden="true"
        ios="ellipsis-horizontal"
        md="ellipsis-vertical"
      />
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
    }
    ion-button {
      width: var(--q-control-touch);
      margin: 0;
    }
    ion-button ion-icon.ios.ios,
    ion-button ion-icon.md.md {
      font-size: 17px;
    }
  `,
})
export class RowActionsButtonComponent {
  readonly name = input.required<string | undefined>();
  /**
   * Carries the DOM event itself, so that a listener can stop its propagation or read its target.
   */
  readonly clicked = output<Event>();

  /**
   * Both icons are needed, because ion-icon picks the ios or the md one by the platform's mode.
   */
  constructor() {
    addIcons({ ellipsisHorizontal, ellipsisVertical });
  }
}
