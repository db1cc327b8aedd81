import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ellipsisHorizontal, ellipsisVertical, share, shareSocial } from 'ionicons/icons';
import { DebouncedClickDirective, mediaSignal, TourStepDirective } from '#ui';
import { BinderTitleComponent } from './binder-title-component';
import type { BinderView } from './binder-view';

/** The binder's name in the compact bar, and on a phone the buttons for which the header has no room. */
@Component({
  selector: 'app-binder-top-bar',
  imports: [BinderTitleComponent, DebouncedClickDirective, IonButton, IonIcon, TourStepDirective],
  template: `
    <app-binder-title [view]="view()" />
    @if (isPhone()) {
      <ion-button
        fill="clear"
        aria-label="Share"
        tourStep="binder_view_share"
        (click)="view().showShareMenu()"
      >
        <ion-icon slot="icon-only" ios="share" md="share-social" aria-hidden="true" />
      </ion-button>
      @if (view().canEdit() && view().mode.dirty()) {
        <ion-button
          size="small"
          color="warning"
          (debouncedClick)="view().mode.openEditPane('changes')"
          >Un-saved</ion-button
        >
        <ion-button size="small" color="secondary" (debouncedClick)="view().mode.save()"
          >Save</ion-button
        >
      }
      <ion-button fill="clear" aria-label="Actions" (click)="view().showBinderActions()">
        <ion-icon
          slot="icon-only"
          ios="ellipsis-horizontal"
          md="ellipsis-vertical"
          aria-hidden="true"
        />
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--q-1);
      min-width: 0;
    }
    app-binder-title {
      flex: 1;
      font-size: var(--q-name-s);
    }
    ion-button {
      flex: none;
      min-height: var(--q-control);
      margin: 0;
    }
    ion-button[fill='clear'] {
      --padding-start: 0;
      --padding-end: 0;
      min-width: var(--q-control);
    }
  `,
})
export class BinderTopBarComponent {
  readonly view = input.required<BinderView>();

  protected readonly isPhone = mediaSignal('<sm');

  constructor() {
    addIcons({ ellipsisHorizontal, ellipsisVertical, share, shareSocial });
  }
}
