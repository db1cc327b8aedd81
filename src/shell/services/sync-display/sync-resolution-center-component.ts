/*
 * Derives what the conflict template needs from the one `context` input: the context itself while
 * there is a conflict, and a sorted list of the changed parts. The user's choice leaves through
 * outputs, for the parent to act on.
 */
import { Component, computed, input, output } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle } from 'ionicons/icons';
import { Subject } from 'rxjs';
import { SyncState } from '#core';
import {
  DebouncedClickDirective,
  ElapsedPipe,
  NotificationBlockComponent,
  TitleCasePipe,
} from '#ui';
import type { SyncContext } from './sync-context';

/** Explains a sync conflict, and lets the user keep either version. Without one it is empty. */
@Component({
  selector: 'qv-sync-resolution-center',
  imports: [
    DebouncedClickDirective,
    ElapsedPipe,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
    TitleCasePipe,
  ],
  templateUrl: './sync-resolution-center-component.html',
  styleUrls: ['./sync-notice.css', './sync-resolution-center-component.css'],
})
export class SyncResolutionCenterComponent {
  readonly context = input<SyncContext | null>();

  /**
   * The output subscribes to this subject only when a parent binds it, so `observed` tells whether
   * anyone listens. A plain `output()` has no such flag.
   */
  protected readonly comparisons = new Subject<void>();
  /** "Compare" is offered only while this is listened to. */
  readonly viewChanges = outputFromObservable(this.comparisons);
  readonly useOurs = output();
  readonly useTheirs = output();

  protected readonly orNone = { default: 'N/A' };
  protected readonly conflict = computed(() =>
    this.context()?.state === SyncState.Obsolete ? this.context() : null,
  );
  /**
   * Leaves out `total`, which is no part of its own, and sorts by name: { side: 2, name: 1, total:
   * 3, main: 4 } gives main, name, side. An undefined count becomes 0.
   */
  protected readonly changes = computed(() =>
    Object.entries(this.context()?.changes ?? {})
      .filter(([name]) => name !== 'total')
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([name, count = 0]) => ({ name, count })),
  );

  constructor() {
    addIcons({ alertCircle });
  }
}
