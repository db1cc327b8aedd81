import { Strings } from '#util';

/** A sort mode as a choice shows it: "MV: high to low", "Set: A-Z". */
export function sortModeText(mode: string): string {
  return Strings.capitalizeFirst(mode.replace(/^mv|a-z$/, (letters) => letters.toUpperCase()));
}
