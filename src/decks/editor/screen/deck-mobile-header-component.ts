import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ellipsisHorizontal, ellipsisVertical, share, shareSocial } from 'ionicons/icons';
import { DebouncedClickDirective, TourStepDirective } from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';
import { DeckTitleComponent } from './deck-title-component';

/** The deck's name and its main buttons in the toolbar of a phone. */
@Component({
  selector: 'qv-deck-mobile-header',
  imports: [DebouncedClickDirective, DeckTitleComponent, IonButton, IonIcon, TourStepDirective],
  template: `
    <qv-deck-title />
    <ion-button
      fill="clear"
      aria-label="Share"
      tourStep="decklist_view_share"
      (click)="commands.showShareMenu()"
    >
      <ion-icon slot="icon-only" ios="share" md="share-social" aria-hidden="true" />
    </ion-button>
    @if (view.canEdit() && view.dirty()) {
      <ion-button
        class="text"
        size="small"
        color="warning"
        (debouncedClick)="commands.openEditPane('changes')"
      >
        Un-saved
      </ion-button>
      <ion-button class="text" size="small" color="secondary" (debouncedClick)="commands.save()"
        >Save</ion-button
      >
    }
    <ion-button fill="clear" aria-label="Deck actions" (click)="commands.showActionsMenu()">
      <ion-icon
        slot="icon-only"
        ios="ellipsis-horizontal"
        md="ellipsis-vertical"
        aria-hidden="true"
      />
    </ion-button>
  `,
  styles: `
    /* All that the back button leaves of the toolbar. */
    :host {
      display: flex;
      align-items: center;
      width: calc(100vw - var(--menu-width, 0px) - 56px);
    }
    qv-deck-title {
      flex: 1;
      font-size: var(--q-name-m);
    }
    ion-button {
      --padding-start: 0;
      --padding-end: 0;
      flex: none;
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
export class DeckMobileHeaderComponent {
  protected readonly commands = inject(DeckCommands);
  protected readonly view = inject(DeckView);

  constructor() {
    addIcons({ ellipsisHorizontal, ellipsisVertical, share, shareSocial });
  }
}
