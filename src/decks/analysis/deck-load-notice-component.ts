/*
 * Shows at most one state of a followed deck, tested in this order: failed, not there yet, partly
 * loaded. Failure comes first because a failed deck may also be missing, and would otherwise show
 * the spinner. A count of zero is falsy, so a complete deck shows nothing. One missing card reads
 * "1 card of this deck could not be loaded, and is left out here."
 */
import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { LoadingSpinnerComponent, NotificationBlockComponent, RequestFailedComponent } from '#ui';
import type { FollowedDeck } from './followed-deck';

/** Says that a deck is loading, could not be loaded, or lacks some of its cards. */
@Component({
  selector: 'qv-deck-load-notice',
  imports: [IonButton, LoadingSpinnerComponent, NotificationBlockComponent, RequestFailedComponent],
  template: `
    @if (source().hasFailed()) {
      <qv-request-failed heading="This deck could not be loaded." (retry)="source().retry()" />
      <p>It may also have been deleted, or made private.</p>
    } @else if (!source().deck()) {
      <qv-loading-spinner />
    } @else if (source().unloaded(); as count) {
      <qv-notification-block color="warning" role="alert">
        {{ count }} {{ count === 1 ? 'card' : 'cards' }} of this deck could not be loaded, and
        {{ count === 1 ? 'is' : 'are' }} left out here.
        <ion-button slot="end" size="small" (click)="source().retry()">Try again</ion-button>
      </qv-notification-block>
    }
  `,
  styles: `
    p {
      margin: 0 var(--q-6);
      color: var(--q-text-2);
      font-size: var(--q-type-control);
      text-align: center;
    }
    qv-loading-spinner {
      display: flex;
      justify-content: center;
      margin-block: var(--q-12);
    }
    qv-notification-block {
      margin: var(--q-3);
    }
  `,
})
export class DeckLoadNoticeComponent {
  /**
   * Must be bound by the parent, as reading a required input before that throws. Both retry
   * buttons call this same object.
   */
  readonly source = input.required<FollowedDeck>();
}
