/*
 * Builds the shortcut list of a deck page from closures over services that are injected once, when
 * it is called. The closures read the selected card, the zone and the editing state at each key
 * press, so the list itself need not be rebuilt. Deck-wide keys go to DeckCommands, cursor and
 * quantity keys to the controller, and zone keys to the caller's callback.
 */
import { inject } from '@angular/core';
import type { WorkZone } from '#decks/core';
import type { Shortcut } from '#platform';
import { FocusHelper } from '#ui';
import { DecklistViewController } from '../controller/decklist-view-controller';
import { DeckCommands } from './deck-commands';
import { DeckView } from './deck-view';

/** The keys of a deck page. Call it in the page's injection context. */
export function deckShortcuts(setActiveZone: (zone: WorkZone) => void): Shortcut[] {
  const commands = inject(DeckCommands);
  const controller = inject(DecklistViewController);
  const view = inject(DeckView);

  const openSelected = () => {
    const card = controller.selectedCard();
    if (card) controller.openCardDetails(card, card.zone);
  };
  const moveCursor = (step: number) => {
    // Enter is to open the selected card, not to press what was clicked last.
    FocusHelper.getFocusedElement()?.blur();
    controller.moveCursor(step);
  };
  const changeQuantity = (difference: number) => {
    const card = controller.selectedCard();
    if (!card || !view.editing()) return;
    controller.updateDeckCardQuantityDifference(card.zone, card, difference, { showUndo: true });
  };
  const moveZone = (step: number) => {
    const segments = view.zoneSegments();
    // The ends do not wrap. From the first zone, a step of -1 gives index -1, which holds nothing,
    // so the zone stays. If the active zone is not among the segments, findIndex gives -1 and a
    // step of 1 leads to the first.
    const next = segments[segments.findIndex(({ zone }) => zone === view.zone()) + step];
    if (next) setActiveZone(next.zone);
  };

  // The first call fixes the label and the second builds the shortcut. Preventing the default
  // keeps the browser from acting too, such as by saving the page on cmd + s.
  const under =
    (label: string) =>
    (key: Shortcut['key'], description: string, command: () => void): Shortcut => ({
      key,
      label,
      description,
      command,
      preventDefault: true,
    });
  const control = under('Deck Controls');
  const editor = under('Deck Editor');

  return [
    {
      ...control('cmd + e', 'Toggle editing / locked', () => commands.toggleEditing()),
      allowInInputs: true,
    },
    { ...control('cmd + s', 'Save changes & sync', () => commands.save()), allowInInputs: true },
    control('cmd + z', 'View & undo changes', () => commands.openEditPane('changes')),
    editor('enter', 'View selected card details', openSelected),
    editor('up', 'Previous card in list', () => moveCursor(-1)),
    editor('down', 'Next card in list', () => moveCursor(1)),
    editor('left', 'Decrease quantity', () => changeQuantity(-1)),
    editor('right', 'Increase quantity', () => changeQuantity(1)),
    editor(['.', '>'], 'Next Zone', () => moveZone(1)),
    editor([',', '<'], 'Prev Zone', () => moveZone(-1)),
  ];
}
