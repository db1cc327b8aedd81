import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NotificationBlockComponent } from '#ui';

/** Says how many cards of a deck or binder could not be loaded, and are missing on the page. */
@Component({
  selector: 'qv-unloaded-cards',
  imports: [IonButton, NotificationBlockComponent],
  template: `
    <qv-notification-block color="warning" role="alert">
      {{ count() }} {{ count() === 1 ? 'card' : 'cards' }} of this {{ noun() }} could not be loaded,
      and {{ count() === 1 ? 'is' : 'are' }} left out here.
      <ion-button slot="end" size="small" (click)="retry.emit()">Try again</ion-button>
    </qv-notification-block>
  `,
  styles: `
    qv-notification-block {
      margin: var(--q-2) var(--q-3);
      border-radius: var(--q-round-m);
    }
  `,
})
export class UnloadedCardsComponent {
  readonly count = input.required<number>();
  readonly noun = input<'deck' | 'binder'>('deck');
  readonly retry = output();
}
