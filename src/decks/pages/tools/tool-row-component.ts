import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';

/** One entry of the tools menu. Its content is the label. */
@Component({
  selector: 'app-tool-row',
  imports: [IonIcon, IonItem, IonLabel],
  template: `
    <ion-item button detail lines="none">
      @if (icon(); as name) {
        <ion-icon slot="start" aria-hidden="true" [name]="name" />
      }
      <ion-label><ng-content /></ion-label>
    </ion-item>
  `,
  styles: ':host { display: block; margin-inline: var(--q-1) }',
})
export class ToolRowComponent {
  /** The caller registers it. */
  readonly icon = input<string>();
}
