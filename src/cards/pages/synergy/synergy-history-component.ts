/*
 * Lists the saved ratings together with a line of introduction and the state of loading. Records
 * and status are read from the shared history, and the subject from slot 0 of the draft, so the
 * list follows the subject without any inputs. It changes no record itself: edits and removals are
 * emitted for the parent to carry out. A retry goes straight to the history.
 */
import { Component, computed, inject, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pencil, trash } from 'ionicons/icons';
import { CardSynergyListItemComponent, CardViewerService } from '#cards/components';
import type { CardSynergy } from '#cards/core';
import { AuthService } from '#core';
import { ElapsedPipe, LoadingSpinnerComponent, RequestFailedComponent } from '#ui';
import { SynergyDraft } from './synergy-draft';
import { SynergyHistory } from './synergy-history';

/** The ratings that the user has saved for the subject. */
@Component({
  selector: 'app-synergy-history',
  imports: [
    CardSynergyListItemComponent,
    ElapsedPipe,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    RequestFailedComponent,
  ],
  template: `
    @if (intro()) {
      <p>{{ intro() }}</p>
    }
    @for (record of history.records(); track record) {
      <article>
        <qv-card-synergy-list-item
          [synergy]="record"
          [source]="draft.slots()[0]"
          (cardClicked)="viewer.viewFullImage($event)"
          (cardImageClicked)="viewer.viewFullImage($event)"
          (scoreClicked)="edited.emit(record)"
        />
        <div class="actions">
          <span>{{ record.updated | elapsed }}</span>
          <ion-button size="small" fill="clear" (click)="edited.emit(record)">
            <ion-icon slot="start" name="pencil" aria-hidden="true" />
            Edit
          </ion-button>
          <ion-button size="small" fill="clear" color="danger" (click)="removed.emit(record)">
            <ion-icon slot="start" name="trash" aria-hidden="true" />
            Remove
          </ion-button>
        </div>
      </article>
    }
    @if (history.status() === 'failed') {
      <qv-request-failed compact (retry)="history.retry()" />
    } @else if (history.status() === 'loading') {
      <qv-loading-spinner />
    }
  `,
  styles: `
    p {
      margin: var(--q-3);
      color: var(--q-text-2);
    }
    article + article {
      border-top: 1px solid var(--q-line);
    }
    .actions {
      display: flex;
      align-items: center;
      padding-inline: var(--q-3) var(--q-1);
    }
    span {
      flex: 1;
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
  `,
})
export class SynergyHistoryComponent {
  /**
   * Emitted by a click on the score as well as by the Edit button.
   */
  readonly edited = output<CardSynergy>();
  /**
   * Just a request. The row stays until the history drops the record, which it does after the back
   * end has accepted the removal.
   */
  readonly removed = output<CardSynergy>();

  protected readonly draft = inject(SynergyDraft);
  protected readonly history = inject(SynergyHistory);
  protected readonly viewer = inject(CardViewerService);
  private readonly user = inject(AuthService).user;

  /**
   * The order of the checks matters. The history's status is "ready" also when there is no user or
   * no subject, so both must be ruled out before "ready" can mean that a search found nothing.
   * Records come before the question of the subject, as their heading fits whenever there are
   * some.
   */
  protected readonly intro = computed(() => {
    if (!this.user()) return '';
    if (this.history.records().length) return 'Your previously saved synergies:';
    if (!this.draft.slots()[0]) return 'Select a card to view synergy history.';
    // While loading, or after a failure, it isn't known whether ratings exist, so the line is left
    // out and the spinner or the retry block speaks instead. Removing the last record leaves the
    // status at "ready", so this message then appears.
    return this.history.status() === 'ready'
      ? 'You have not saved any synergies for this card.'
      : '';
  });

  constructor() {
    // Registers the icons that the buttons of each record ask for by name.
    addIcons({ pencil, trash });
  }
}
