/*
 * Maps keys to the cursor moves of a card picker and to the quantity and finish of its selection.
 */
import type { Shortcut } from '#platform';
import type { CardRefSelection } from './card-ref-selection';

interface Picker {
  state: CardRefSelection;
  chooseActive(): void;
  shiftIndex(step: 1 | -1): void;
}

export function pickerShortcuts(picker: Picker): Shortcut[] {
  // The commands are closures, so nothing on the picker is called while the list is built. The
  // component relies on this, as it passes itself during its own construction.
  const keys: [key: string, description: string, command: () => void][] = [
    ['enter', 'Choose card / Continue', () => picker.chooseActive()],
    ['up', 'Previous card in list', () => picker.shiftIndex(-1)],
    ['down', 'Next card in list', () => picker.shiftIndex(1)],
    ['left', 'Decrease quantity', () => picker.state.adjustQuantitySelected(-1)],
    ['right', 'Increase quantity', () => picker.state.adjustQuantitySelected(1)],
    [']', 'Next finish', () => picker.state.adjustNextFinish()],
    ['[', 'Previous finish', () => picker.state.adjustPrevFinish()],
  ];
  return keys.map(([key, description, command]) => ({
    key,
    description,
    command,
    label: 'Card Picker',
    preventDefault: true,
  }));
}
