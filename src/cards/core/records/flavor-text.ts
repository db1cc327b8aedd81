import type { Nil } from '#util';

/**
 * The pieces of a flavour text, in which asterisks mark words that stand upright among the italic
 * ones: "with a *cold* rock". Every second piece is such a marked one.
 */
export function flavorPieces(text: string | Nil): string[] {
  return text?.split(/\*([^*]+)\*/) ?? [];
}
