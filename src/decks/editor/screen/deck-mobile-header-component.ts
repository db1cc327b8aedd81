/*
 * Lays out the deck's title beside the shared list buttons and passes their events to
 * `DeckCommands`. It keeps no state of its own.
 */
import { Component, inject } from '@angular/core';
import { ListBarButtonsComponent } from '#decks/components';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';
import { DeckTitleComponent } from './deck-title-component';

/** The deck's name and its main buttons in the toolbar of a phone. */
@Component({
  selector: 'qv-deck-mobile-header',
  imports: [DeckTitleComponent, ListBarButtonsComponent],
  template: `
    <qv-deck-title />
    <qv-list-bar-buttons
      shareTourStep="decklist_view_share"
      actionsLabel="Deck actions"
      [unsaved]="view.canEdit() && view.dirty()"
      (shareClicked)="commands.showShareMenu()"
      (changesClicked)="commands.openEditPane('changes')"
      (saveClicked)="commands.save()"
      (actionsClicked)="commands.showActionsMenu()"
    />
  `,
  styles: `
    /* All that the back button leaves of the toolbar. */
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      width: calc(100vw - var(--menu-width, 0px) - 56px);
    }
    /* Beside large text there is no room for the name, which then gets a line of its own. */
    qv-deck-title {
      flex: 1 1 4.5em;
      font-size: var(--q-name-m);
    }
  `,
})
export class DeckMobileHeaderComponent {
  /**
   * Sharing, saving, the changes and the actions menu go through the same page commands that the
   * other deck components inject.
   */
  protected readonly commands = inject(DeckCommands);
  /**
   * The buttons show unsaved changes when the deck is dirty and may also be edited, so a deck that
   * can't be edited is not marked as unsaved.
   */
  protected readonly view = inject(DeckView);
}
