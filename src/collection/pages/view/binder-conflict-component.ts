import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, debounceTime, map } from 'rxjs';
import { ActiveBinderService, CollectionService } from '#collection/core';
import { SyncState } from '#core';
import { SyncResolutionCenterComponent } from '#shell/services';
import { describeConflict } from './binder-conflict';
import type { BinderView } from './binder-view';

const SETTLING_MS = 100;

/** Lets the user choose between this device's binder and the newer one on the server. */
@Component({
  selector: 'app-binder-conflict',
  imports: [IonButton, SyncResolutionCenterComponent],
  templateUrl: './binder-conflict-component.html',
  styles: `
    :host {
      display: block;
      margin: var(--q-3);
    }
    .columns {
      display: grid;
      grid-template-columns: 2fr 3fr 3fr;
      justify-items: start;
      font-size: var(--q-type-body);
    }
    .columns p {
      margin: 0;
      padding-inline-end: var(--q-2);
    }
    ion-button {
      margin-inline: 0 var(--q-1);
    }
  `,
})
export class BinderConflictComponent {
  readonly view = input.required<BinderView>();

  private readonly active = inject(ActiveBinderService);

  protected readonly collection = inject(CollectionService);
  protected readonly kinds = ['added', 'removed', 'changed'] as const;
  protected readonly context = toSignal(
    combineLatest([
      this.active.binder$,
      this.active.head$,
      this.active.dirty$,
      this.active.modified$,
    ]).pipe(
      debounceTime(SETTLING_MS),
      map(([current, head, dirty, modified]) => ({
        ...describeConflict(current, head),
        current,
        head,
        modified,
        equivalent: !dirty,
        state: SyncState.Obsolete,
        type: 'binder',
      })),
    ),
  );
}
