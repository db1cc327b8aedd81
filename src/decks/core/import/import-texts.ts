import type { Finish } from '#cards/core/pure';
import type { Nil } from '#util';

const FINISHES = new Map<string, Finish>([
  ['nonfoil', 'nonfoil'],
  ['n', 'nonfoil'],
  ['foil', 'foil'],
  ['f', 'foil'],
  ['etched', 'etched'],
  ['e', 'etched'],
]);

/** The form in which names, codes and labels are compared. */
export function comparable(text: string | Nil): string {
  return text?.trim().toLowerCase() ?? '';
}

/** A finish by its word or its initial. */
export function readFinish(text: string | Nil): Finish | undefined {
  return FINISHES.get(comparable(text));
}

/**
 * Editors turn the quotes around cells and attributes into curly ones. Those that stand between
 * plain quotes are content, and would end it early if they were straightened too.
 */
export function straightenEnclosingQuotes(text: string): string {
  return text.replace(/"[^"]*"|[“”]/g, (found) => (found.length > 1 ? found : '"'));
}
