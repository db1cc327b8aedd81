/*
 * Builds the menu of one deck and hands each choice on: to the deck flows, the importer, the share
 * menus or a callback of the caller. The edit right is asked once, before the entries are built,
 * and sets the condition that tells the editing entries from the one for saving someone else's
 * deck. Cards are populated only when an entry that needs them is chosen.
 */
import { inject, Service } from '@angular/core';
import { type Deck, getDeckName, PLAYED_ZONES } from '#decks/core';
import { DeckFlows } from '../deck-flows';
import type { DeckMenuOptions } from '../deck-menu-options';
import { DeckImport } from '../import/deck-import';
import { ignoreFailedImport } from '../import/no-deck-imported-error';
import { DeckMenus } from './deck-menus';
import { ShareMenus } from './share-menus';

/** The menu of a deck as a whole. */
@Service()
export class DeckActionsMenu {
  private readonly flows = inject(DeckFlows);
  private readonly importer = inject(DeckImport);
  private readonly menus = inject(DeckMenus);
  private readonly sharing = inject(ShareMenus);

  /**
   * `deleteDeck` comes from the caller and becomes the handler of the Delete entry as it is. The
   * caller's extra buttons go between the settings and the download entry.
   */
  show(deck: Deck, options: DeckMenuOptions, deleteDeck: () => unknown): Promise<void> {
    const { flows, menus, sharing } = this;
    const mayEdit = menus.mayEdit(deck);
    const entries = [
      { text: 'Delete', icon: 'trash', role: 'destructive', when: mayEdit, handler: deleteDeck },
      {
        text: flows.isArchived(deck) ? 'Un-archive' : 'Archive',
        icon: 'archive',
        when: mayEdit,
        handler: () => flows.toggleArchive(deck),
      },
      {
        text: 'Settings & display',
        icon: 'settings-outline',
        handler: () => flows.openDisplaySettings(deck),
      },
      ...(options.buttons ?? []),
      sharing.downloadEntry(deck, options),
      { text: 'Clone', icon: 'copy', when: mayEdit, handler: () => flows.cloneDeck(deck) },
      {
        text: 'Edit details, icon & tags',
        icon: 'create',
        when: mayEdit,
        handler: () => flows.editDetails(deck),
      },
      {
        text: 'Import cards',
        icon: 'cloud-upload',
        when: mayEdit,
        event: 'import-deck',
        handler: () =>
          this.importer.importDecklist(deck, { mode: 'prompt' }).catch(ignoreFailedImport),
      },
      {
        text: 'Save to my decks',
        icon: 'cloud-download-outline',
        when: !mayEdit,
        handler: () => flows.saveToDecks(deck),
      },
      {
        text: 'Buy Deck',
        icon: 'cart-outline',
        // Passes the entries explicitly, so that `population$` from the options is used. Without
        // them `showBulkPurchaseMenu` would populate the deck again without these options.
        handler: async () =>
          sharing.showBulkPurchaseMenu(deck, await menus.entriesOf(deck, PLAYED_ZONES, options)),
      },
      {
        text: 'Simulate & test',
        icon: 'pulse-outline',
        handler: () => flows.simulateDeck(deck),
      },
    ];
    const menu = {
      header: 'Deck Actions',
      subHeader: getDeckName(deck),
      showEvent: 'actions-menu-show',
      cancel: { event: 'actions-menu-cancel' },
      entries,
    };
    // The format becomes the label of the tracked events. `DeckMenus.show` drops
    // `options.buttons`, which is why they are spread into the entries above.
    return menus.show(deck.format, menu, options);
  }
}
