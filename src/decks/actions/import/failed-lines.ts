import { type ImportLine, type ImportResult, LABELS_REQUIRED } from '#decks/core';

/** What could not be imported, each name once. A row without a name goes by its text. */
export function failedLines(
  { type, lines, failures }: ImportResult,
  isLineIgnored: (line: ImportLine) => boolean,
): string[] {
  const rows = type === 'csv' || type === 'dek' ? lines : [];
  const missed = rows
    .filter((line) => !line.card && !line.ignore && !isLineIgnored(line) && !isFurniture(line))
    .map(({ parsed, text }) => parsed?.name || text.join(','));
  return [...new Set([...failures, ...missed])];
}

/** A line of dashes, or a header too short for the importer to be sure of it. */
function isFurniture({ text, parsed }: ImportLine): boolean {
  const nameLabels: readonly string[] = LABELS_REQUIRED.LABELS_NAME;
  return /^[\s-]+$/.test(text.join('')) || nameLabels.includes(parsed?.name.toLowerCase() ?? '');
}
