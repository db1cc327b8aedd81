/** Quotes each word and phrase, so that all must occur; a word after a hyphen must not. */
export function userSearchTerm(input: string): string {
  return input
    .replace(/[^a-z\d'"-]/gi, ' ')
    .split('"')
    .flatMap((piece, index) => (index % 2 ? [piece] : piece.split(/\s+/)))
    .filter(Boolean)
    .map((piece) => (piece.startsWith('-') ? piece : `"${piece}"`))
    .join(' ')
    .replace(/-\s+/g, '-');
}
