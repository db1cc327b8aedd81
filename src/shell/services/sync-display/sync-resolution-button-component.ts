/*
 * Offers one button whose meaning follows the inherited inputs. Outside a conflict it emits
 * `save`, and is disabled while the item equals its saved copy. In a conflict it emits `useTheirs`
 * if both versions are equal, as nothing is lost then, and otherwise `useOurs`. Acting on the
 * outputs is left to the parent.
 */
import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { DebouncedClickDirective } from '#ui';
import { SyncResolutionControl } from './sync-resolution-control';

/** Saves an item's changes, or ends its conflict. */
@Component({
  selector: 'qv-sync-resolution-button',
  imports: [DebouncedClickDirective, IonButton],
  template: `
    @if (isConflict()) {
      <ion-button
        expand="block"
        fill="solid"
        color="warning"
        (debouncedClick)="(equivalent() ? useTheirs : useOurs).emit()"
      >
        {{ equivalent() ? 'Resolve' : 'Keep these changes' }}
      </ion-button>
    } @else {
      <ion-button
        expand="block"
        fill="solid"
        color="secondary"
        [disabled]="!!equivalent()"
        (debouncedClick)="save.emit()"
      >
        Save
      </ion-button>
    }
  `,
  styles: ':host { display: block; }',
})
export class SyncResolutionButtonComponent extends SyncResolutionControl {
  readonly save = output();
}
