/*
 * Wraps an Ionic toggle in an item, with the projected content inside the toggle as its label, so
 * that a tap on the text switches it too. `checked` goes down, and the new state comes out through
 * `toggled`.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToggle } from '@ionic/angular/ion-toggle';

/** A row with a toggle at its end. Its content is the label. */
@Component({
  selector: 'qv-toggle-row',
  imports: [IonItem, IonLabel, IonToggle],
  template: `
    <ion-item lines="none">
      <ion-toggle
        justify="space-between"
        [checked]="checked()"
        [disabled]="disabled()"
        (ionChange)="toggled.emit($event.detail.checked)"
      >
        <ion-label><ng-content /></ion-label>
      </ion-toggle>
    </ion-item>
  `,
  styleUrl: './form-rows.css',
  styles: 'ion-toggle::part(label) { white-space: normal }',
})
export class ToggleRowComponent {
  readonly checked = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });

  /**
   * Carries the state after the change: the toggle has flipped by then, without waiting for the
   * parent.
   */
  readonly toggled = output<boolean>();
}
