export const CARD_SYMBOL_PATTERN = /\{([^}]+)\}/g;

/** A run of plain text, or the cleaned code of one symbol. */
export type CardSymbolPart = { text: string; code?: never } | { code: string; text?: never };

/** "2/W" becomes "2W". */
export function cleanColor(code: string | null | undefined): string {
  return (code ?? '').replace(/[^a-z\d]/gi, '').toUpperCase();
}

/** Splits a cost or a rules text at its symbols. An empty text gives null. */
export function textToSymbols(text: unknown): CardSymbolPart[] | null {
  if (typeof text !== 'string' || !text) return null;
  // Splitting keeps no position in the pattern, and leaves the codes at the odd places.
  return text.split(CARD_SYMBOL_PATTERN).flatMap((piece, index): CardSymbolPart[] => {
    if (index % 2) return [{ code: cleanColor(piece) }];
    return piece ? [{ text: piece }] : [];
  });
}
