/*
 * Draws the icon of a state and adds the state as text for screen readers. It compares the pipe's
 * answer with the state: `NEW` gives 'NEW', so nothing is drawn, while `SAVING` gives
 * 'sync-outline'. The host keeps its `status` role even when empty, so the live region is there
 * before its text changes.
 */
import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { SyncState } from '#core';
import { TitleCasePipe } from '#ui';
import type { Nil } from '#util';
import { SyncPipe } from './sync-pipe';

/** Shows whether a deck or binder is saved, and tells screen readers when that changes. */
@Component({
  selector: 'qv-sync-sign',
  imports: [IonIcon, SyncPipe, TitleCasePipe],
  template: `
    @let icon = state() | sync: { convert: 'icon-name' };
    <!-- For a state without an icon the pipe gives the state itself. -->
    @if (icon !== (state() ?? '')) {
      <ion-icon
        aria-hidden="true"
        [name]="icon"
        [class]="state() | sync: { convert: 'icon-class' }"
      />
      <span class="q-screen-reader">{{ state() | titlecase }}</span>
    }
  `,
  styles: ':host { display: inline-flex; position: relative }',
  host: { role: 'status' },
})
export class SyncSignComponent {
  readonly state = input<SyncState | Nil>();
}
