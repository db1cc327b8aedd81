/*
 * Renders a row of toolbar buttons and turns each tap into an output, so the parent decides what
 * sharing, saving or opening a menu does. The component keeps no state of its own: the inputs
 * settle which buttons exist and how they are labelled. The two text buttons are in the DOM only
 * while `unsaved` is truthy, so their outputs can't fire at other times.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ellipsisHorizontal, ellipsisVertical, share, shareSocial } from 'ionicons/icons';
import { DebouncedClickDirective, TourStepDirective } from '#ui';

/** The main buttons of a deck or binder in the toolbar of a phone. */
@Component({
  selector: 'qv-list-bar-buttons',
  imports: [DebouncedClickDirective, IonButton, IonIcon, TourStepDirective],
  template: `
    <ion-button
      fill="clear"
      aria-label="Share"
      [tourStep]="shareTourStep()"
      (click)="shareClicked.emit()"
    >
      <ion-icon slot="icon-only" ios="share" md="share-social" aria-hidden="true" />
    </ion-button>
    @if (unsaved()) {
      <ion-button
        class="text"
        size="small"
        color="warning"
        (debouncedClick)="changesClicked.emit()"
      >
        Un-saved
      </ion-button>
      <ion-button class="text" size="small" color="secondary" (debouncedClick)="saveClicked.emit()">
        Save
      </ion-button>
    }
    <ion-button fill="clear" [attr.aria-label]="actionsLabel()" (click)="actionsClicked.emit()">
      <ion-icon
        slot="icon-only"
        ios="ellipsis-horizontal"
        md="ellipsis-vertical"
        aria-hidden="true"
      />
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      align-items: center;
      margin-inline-start: auto;
    }
    ion-button {
      --padding-start: 0;
      --padding-end: 0;
      min-width: 40px;
      min-height: var(--q-control-touch);
      margin: 0;
    }
    .text {
      --padding-start: var(--q-2);
      --padding-end: var(--q-2);
      min-height: 32px;
      margin-inline: 2px;
    }
    ion-icon {
      font-size: 21px;
    }
  `,
})
export class ListBarButtonsComponent {
  /** Shows "Un-saved" and "Save". */
  readonly unsaved = input.required<boolean | undefined>();
  /**
   * Handed to the tour directive on the share button. It is required, so a parent that leaves it
   * out fails to compile.
   */
  readonly shareTourStep = input.required<string>();
  /** The name of the menu button for screen readers. */
  readonly actionsLabel = input('Actions');

  readonly shareClicked = output();
  /**
   * This and `saveClicked` go through the debounced click, whereas sharing and the menu emit on
   * the plain click.
   */
  readonly changesClicked = output();
  readonly saveClicked = output();
  readonly actionsClicked = output();

  constructor() {
    // `ion-icon` finds an icon by its registered name. The camel-case keys here also serve the
    // dashed names of the template, so `shareSocial` answers to `share-social`. An icon missing
    // from this call would have to be registered elsewhere to be drawn.
    addIcons({ ellipsisHorizontal, ellipsisVertical, share, shareSocial });
  }
}
