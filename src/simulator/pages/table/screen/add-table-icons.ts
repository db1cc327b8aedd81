/*
 * Adds the table's icons to the registry of Ionicons, after those of the sheets. The registry is
 * global, so this has to run before an icon is asked for by name.
 */
import { addIcons } from 'ionicons';
import {
  add,
  arrowRedoSharp,
  arrowUndoSharp,
  chatboxEllipsesOutline,
  chevronBackOutline,
  chevronDownOutline,
  chevronForwardOutline,
  chevronUpOutline,
  ellipsisHorizontal,
  ellipsisVertical,
  eye,
  eyeOff,
  infinite,
  logoBuffer,
  menu,
  personAddOutline,
  personCircleOutline,
  refresh,
  refreshCircleOutline,
  shuffle,
} from 'ionicons/icons';
import { addSheetIcons } from '../../actions/add-sheet-icons';

/** Registers every icon of the table's screen. */
export function addTableIcons(): void {
  addSheetIcons();
  // Ionicons also files a camel-case key in kebab case, so chevronBackOutline answers to
  // chevron-back-outline.
  addIcons({
    add,
    arrowRedoSharp,
    arrowUndoSharp,
    chatboxEllipsesOutline,
    chevronBackOutline,
    chevronDownOutline,
    chevronForwardOutline,
    chevronUpOutline,
    ellipsisHorizontal,
    ellipsisVertical,
    eye,
    eyeOff,
    infinite,
    logoBuffer,
    menu,
    personAddOutline,
    personCircleOutline,
    refresh,
    refreshCircleOutline,
    shuffle,
  });
}
