import type { Finish } from '#cards/core/pure';
import type { Nil } from '#util';

const FINISHES = new Map<string, Finish>([
  ['etched', 'etched'],
  ['e', 'etched'],
  ['foil', 'foil'],
  ['foiled', 'foil'],
  ['f', 'foil'],
  ['nonfoil', 'nonfoil'],
  ['n', 'nonfoil'],
]);

/** The form in which names, codes and labels are compared. */
export function comparable(text: string | Nil): string {
  return text?.trim().toLowerCase() ?? '';
}

/** "zh_CN" gives "zh cn", and "Chinese (Simplified)" gives "chinese simplified". */
export function wordsOf(text: string | Nil): string {
  return comparable(text?.replace(/[\s_()-]+/g, ' '));
}

/** A finish by its word or its initial, also in the name of a special foil: "Double Rainbow Foil". */
export function readFinish(text: string | Nil): Finish | undefined {
  const words = wordsOf(text).split(' ');
  if (words.some((word) => ['no', 'non', 'not'].includes(word))) return undefined;
  const finish = FINISHES.get(words.join(' '));
  return finish ?? (['etched', 'foil'] as const).find((name) => words.includes(name));
}

/** A set code by which the catalogue knows the set. */
export function readSetCode(text: string | Nil): string {
  const code = comparable(text);
  return code === 'list' ? 'plst' : code;
}

/**
 * Editors turn the quotes around cells and attributes into curly ones. Those that stand between
 * plain quotes are content, and would end it early if they were straightened too.
 */
export function straightenEnclosingQuotes(text: string): string {
  return text.replace(/"[^"]*"|[“”]/g, (found) => (found.length > 1 ? found : '"'));
}
