/*
 * Shows the sync resolution widgets in their different states side by side. The resolution centers
 * get hand-made contexts, and the status and button pairs run through each mix of state and
 * equivalence. Most of the events end in one log, printed as words in the output element, so the
 * order of the clicks can be read from the page. Nothing is really synced.
 */
import { Component, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { SyncState } from '#core';
import {
  type SyncContext,
  SyncResolutionButtonModule,
  SyncResolutionCenterModule,
} from '#shell/services';
import { Time } from '#util';

/**
 * The ids in the template tell the cases apart. Two standings times two values of equivalent give
 * four blocks, each with an id made of the state, a hyphen and true or false. The "dirty" center
 * reuses the conflict with one property replaced, and like "bare" it has no event handlers.
 */
@Component({
  selector: 'qv-sync-page',
  imports: [IonContent, IonIcon, SyncResolutionButtonModule, SyncResolutionCenterModule],
  template: `
    <ion-content>
      <main>
        <section>
          <qv-sync-resolution-center
            id="different"
            [context]="conflict"
            (viewChanges)="note('compare')"
            (useOurs)="note('ours')"
            (useTheirs)="note('theirs')"
          >
            <p slot="diff">61 cards here, 60 on the server.</p>
            <p slot="warning">The version that you don't keep is lost.</p>
          </qv-sync-resolution-center>
          <qv-sync-resolution-center id="equivalent" [context]="alike" (useTheirs)="note('theirs')">
            <p slot="warning">The version that you don't keep is lost.</p>
          </qv-sync-resolution-center>
          <qv-sync-resolution-center id="bare" [context]="bare" />
          <qv-sync-resolution-center id="dirty" [context]="{ ...conflict, state: 'DIRTY' }" />
        </section>
        <section>
          @for (state of standings; track state) {
            @for (equivalent of [false, true]; track equivalent) {
              <div [id]="state + '-' + equivalent">
                <qv-sync-resolution-status
                  itemType="deck"
                  [state]="state"
                  [equivalent]="equivalent"
                  (useTheirs)="note('theirs')"
                />
                <qv-sync-resolution-button
                  [state]="state"
                  [equivalent]="equivalent"
                  (save)="note('save')"
                  (useOurs)="note('ours')"
                  (useTheirs)="note('theirs')"
                />
              </div>
            }
          }
          <div>
            @for (state of shownStates; track state) {
              <ion-icon
                size="large"
                role="img"
                [attr.aria-label]="state"
                [name]="state | sync: { convert: 'icon-name' }"
                [class]="state | sync: { convert: 'icon-class' }"
              />
            }
          </div>
          <output>{{ notes().join(' ') }}</output>
        </section>
      </main>
    </ion-content>
  `,
  styles: `
    main {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(320px, 1fr));
      align-items: start;
    }
    section {
      display: grid;
      gap: var(--q-4);
      padding: var(--q-3);
    }
  `,
  host: { class: 'ion-page' },
})
export default class SyncPage {
  /**
   * Words in the order of the events: a click on compare and then on ours prints "compare ours".
   */
  protected readonly notes = signal<string[]>([]);
  protected readonly standings = [SyncState.Obsolete, SyncState.Synced];
  /**
   * Takes the states from the enum itself, so a new one gets its icon here without a change. NEW
   * alone is left out.
   */
  protected readonly shownStates = Object.values(SyncState).filter((state) => state !== 'NEW');

  /**
   * The times are relative to when the page is built, so their distances stay the same on any day:
   * the current version is three days old, the head two hours and the local change twenty minutes.
   * The head's time is passed as an ISO string and the others as Time.ago returns them, so both
   * forms are covered.
   */
  protected readonly conflict: SyncContext = {
    state: 'OBSOLETE',
    type: 'deck',
    equivalent: false,
    current: { updated: Time.ago(3 * Time.DAY) },
    head: { updated: Time.ago(2 * Time.HOUR).toISOString() },
    modified: Time.ago(20 * Time.MINUTE),
    changes: { side: 2, name: 1, total: 3, main: 4 },
  };
  /**
   * Must follow conflict, because field initializers run in order. The spread is shallow: changes
   * is replaced as a whole, so side, name and main are gone and just the total of 0 remains.
   */
  protected readonly alike = { ...this.conflict, equivalent: true, changes: { total: 0 } };
  /**
   * The smallest context that the type accepts, without versions, times or changes.
   */
  protected readonly bare: SyncContext = { state: 'OBSOLETE', type: 'binder', equivalent: false };

  /**
   * Builds a new array because a signal compares by reference. Pushing into the old one would
   * leave the output as it was.
   */
  protected note(event: string): void {
    this.notes.update((notes) => [...notes, event]);
  }
}
