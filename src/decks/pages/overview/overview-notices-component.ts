/*
 * Picks at most one notice block, and the order of the branches decides: the invitation for a
 * visitor comes before a running migration, then a failed one, then the hint to build a first
 * deck. A failed load is passed separately to the surrounding lists notice. The component acts on
 * nothing itself; its buttons emit outputs, and the parent does the work. The user comes from
 * AuthService, the rest of the state from inputs.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, reloadOutline } from 'ionicons/icons';
import { AuthService, type LastSyncState } from '#core';
import { ListsNoticeComponent } from '#decks/components';
import { LoginButtonComponent } from '#shell/services';
import { DebouncedClickDirective, LoadingSpinnerComponent, NotificationBlockComponent } from '#ui';

/** The notice above the decks: for a visitor, during the migration, or before the first deck. */
@Component({
  selector: 'app-overview-notices',
  imports: [
    DebouncedClickDirective,
    IonButton,
    IonIcon,
    ListsNoticeComponent,
    LoadingSpinnerComponent,
    LoginButtonComponent,
    NotificationBlockComponent,
  ],
  template: `
    <qv-lists-notice things="decks" [hasFailed]="hasFailed()" (retry)="reload.emit()">
      @if (!user()) {
        <qv-notification-block color="secondary">
          <h2>Build powerful decks.</h2>
          <p>
            If you already have an account, log in to sync your decks to this device. If you don't,
            creating a basic account is easy and free, forever.
          </p>
          <qv-login-button slot="action-start" initialMode="signup" />
        </qv-notification-block>
      } @else if (migration() === 'running') {
        <qv-notification-block color="warning" role="status">
          <h2>Upgrading your decks</h2>
          <p>
            Since this is the first time you've launched our new app, we're infusing your decks with
            extra power. This may take a few moments.
          </p>
          <qv-loading-spinner slot="end" />
        </qv-notification-block>
      } @else if (migration() === 'failed') {
        <qv-notification-block color="warning" role="alert">
          <h2>Upgrading your decks</h2>
          <p>
            Something went wrong. Please make sure you are connected to the internet, then try
            again. If the issue persists, please contact support & feedback.
          </p>
          <ion-button slot="end" size="small" debounced="3000" (debouncedClick)="retry.emit()">
            <ion-icon slot="start" name="reload-outline" aria-hidden="true" />
            Try again
          </ion-button>
        </qv-notification-block>
      } @else if (isEmpty() && lastSync() === 'done') {
        <qv-notification-block>
          <h2>Build your first deck!</h2>
          <p>
            Build powerful and fun decks using our advanced deck-builder. Easy to use and even
            easier to get started. Explore recommended cards, statistics, and test ideas using the
            powerful deck-simulator.
          </p>
          <ion-button slot="action-start" debounced="3000" (debouncedClick)="addDeck.emit()">
            <ion-icon slot="start" name="add" aria-hidden="true" />
            Start building
          </ion-button>
        </qv-notification-block>
      }
    </qv-lists-notice>
  `,
  styles: `
    qv-notification-block {
      margin: var(--q-2) var(--edge);
      border-radius: var(--q-round-l);
    }
    h2 {
      font-size: var(--q-type-title);
      font-weight: var(--q-weight-strong);
    }
    p {
      max-width: 72ch;
      color: var(--q-text-2);
    }
    [slot='action-start'] {
      margin: var(--q-3) 0 0;
    }
  `,
})
export class OverviewNoticesComponent {
  readonly migration = input<'hidden' | 'running' | 'failed'>('hidden');
  /**
   * Not enough for a notice by itself: the first-deck hint also needs a finished sync, and the
   * failure a failed one.
   */
  readonly isEmpty = input(false);
  /**
   * Starts as "running", so neither the first-deck hint nor the failure can show before the parent
   * supplies a real state.
   */
  readonly lastSync = input<LastSyncState>('running');

  /**
   * Asks for another migration, from the "Try again" button of the failed notice. It is distinct
   * from reload, which passes on the retry of the lists notice.
   */
  readonly retry = output();
  readonly reload = output();
  readonly addDeck = output();

  /**
   * Holds the signal itself and not its current value, so the notices follow a sign-in or sign-out
   * while the page is open.
   */
  protected readonly user = inject(AuthService).user;
  /**
   * True only if a signed-in user has nothing to look at and no migration notice is up. With three
   * decks on the device, a failed sync leaves it false because isEmpty is false. A failed
   * migration leaves it false too, since that state has its own block.
   */
  protected readonly hasFailed = computed(
    () =>
      !!this.user() &&
      this.migration() === 'hidden' &&
      this.isEmpty() &&
      this.lastSync() === 'failed',
  );

  constructor() {
    // The template refers to icons by name, and ionicons finds only registered ones: reloadOutline
    // becomes available as "reload-outline".
    addIcons({ add, reloadOutline });
  }
}
