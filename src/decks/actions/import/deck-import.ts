import { inject, Service } from '@angular/core';
import { isSamePrintingAndDetails } from '#cards/core';
import {
  type DeckCard,
  type DeckLike,
  DecksService,
  hasCards,
  type NewDeck,
  zoneOf,
} from '#decks/core';
import { ModalFactory, transaction } from '#platform';
import { ModalSwipeOptions } from '#shell/frame';
import { ignoreCancel, PromptsService } from '#ui';
import type { Nil } from '#util';
import { addressed } from '../edits/addressed';
import { DeckMenus } from '../menus/deck-menus';
import { type DeckImportResult, IMPORTED_ZONES } from './deck-import-result';
import { NoDeckImportedError } from './no-deck-imported-error';

/** "prompt" asks which of the other two, where the deck has cards to lose. */
export type ImportMode = 'overwrite' | 'merge' | 'prompt';

/** Takes a card list through the import modal and writes it into a deck. */
@Service()
export class DeckImport {
  private readonly decks = inject(DecksService);
  private readonly menus = inject(DeckMenus);
  private readonly modals = inject(ModalFactory);
  private readonly prompts = inject(PromptsService);

  /**
   * Gives the imported cards as a deck, or undefined if the user backs out; nothing is written for a
   * deck without an id. Fails with a `NoDeckImportedError` if the user gives up after a failed try.
   */
  readonly importDecklist = async (
    deck: DeckLike | Nil,
    { mode: wanted = 'overwrite' }: { mode?: ImportMode } = {},
  ): Promise<NewDeck | undefined> => {
    this.menus.track('import', deck?.format || 'create');
    const mode = wanted === 'prompt' ? await this.askForMode(deck) : wanted;
    if (!mode) return undefined;

    const outcome: { imported?: NewDeck; hasFailed?: boolean } = {};
    const handleResult = async ({ deck: imported }: DeckImportResult) => {
      if (!imported || !hasCards(imported, { zones: IMPORTED_ZONES })) {
        outcome.hasFailed = true;
        return false;
      }
      if (deck?.id) this[mode](deck.id, imported);
      outcome.imported = imported;
      return true;
    };
    const title = mode === 'merge' ? 'Import cards' : 'Import deck';
    const { ModalDeckImportComponent } = await import('./modal-deck-import-component');
    const modal = await this.modals.create({
      ...ModalSwipeOptions.swipeToCloseOpts(),
      backdropDismiss: false,
      component: ModalDeckImportComponent,
      componentProps: { format: deck?.format, title, handleResult },
      htmlAttributes: { 'aria-label': title },
    });
    await Promise.all([modal.onWillDismiss(), modal.present()]);
    if (outcome.hasFailed && !outcome.imported) throw new NoDeckImportedError();
    return outcome.imported;
  };

  private async askForMode(deck: DeckLike | Nil) {
    let mode: 'merge' | 'overwrite' = 'overwrite';
    if (!deck || !hasCards(this.menus.stored(deck))) return mode;
    const question = this.prompts.promptChoice({
      header: 'Choose import type',
      subHeader: 'Deck already has cards.',
      message: 'Add cards to your existing list, or overwrite it?',
      backdropDismiss: true,
      buttons: [
        { text: 'Add cards', handler: () => void (mode = 'merge') },
        { text: 'Overwrite', role: 'default' },
      ],
    });
    return question.then(() => mode, ignoreCancel);
  }

  /** A list of ideas alone leaves the deck itself as it is, and a deck alone its ideas. */
  private overwrite(id: string, { main, sb, command, maybe }: NewDeck): void {
    this.decks.updateDeck({
      id,
      ...(main.length + sb.length > 0 && { main, sb, command }),
      ...(maybe.length > 0 && { maybe }),
    });
  }

  private merge(id: string, imported: NewDeck): void {
    const deck = this.decks.query.getEntity(id);
    transaction(() => {
      for (const zone of IMPORTED_ZONES) {
        for (const entry of imported[zone]) {
          const { quantity, details } = entry;
          const held = findHeld(zoneOf(deck, zone), entry);
          if (held)
            this.decks.updateDeckCardQuantityDifference(id, zone, addressed(held), quantity);
          else this.decks.updateDeckCardAdd(id, zone, entry, quantity, { details });
        }
      }
      if (deck && !deck.command.length) this.adoptCommand(id, imported);
    });
  }

  /** Marks the commander and companion of a merged list in the deck that took its cards in. */
  private adoptCommand(id: string, { command, sb }: NewDeck): void {
    const deck = this.decks.query.getEntity(id);
    const marked = command.flatMap(({ oracle_id, refId }) => {
      const zone = zoneOf(deck, sb.some((entry) => entry.refId === refId) ? 'sb' : 'main');
      return zone.find((entry) => entry.oracle_id === oracle_id) ?? [];
    });
    if (!marked.length) return;
    this.decks.updateDeck({ id, command: marked.map((entry) => ({ ...entry, quantity: 1 })) });
  }
}

/** The entry that an imported one joins. A line that names no finish is read as "nonfoil". */
function findHeld(entries: readonly DeckCard[], imported: DeckCard): DeckCard | undefined {
  const withFinish = (entry: DeckCard): DeckCard => ({
    ...entry,
    details: { ...entry.details, finish: entry.details?.finish ?? 'nonfoil' },
  });
  return (
    entries.find((entry) => isSamePrintingAndDetails(entry, imported)) ??
    entries.find((entry) => isSamePrintingAndDetails(withFinish(entry), withFinish(imported)))
  );
}
