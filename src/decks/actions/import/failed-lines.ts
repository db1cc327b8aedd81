import { type ImportLine, type ImportResult, LABELS_REQUIRED } from '#decks/core';
import { Strings } from '#util';

/** What could not be imported, each name once. A row without a name goes by its text. */
export function failedLines(
  { type, lines, failures }: ImportResult,
  isLineIgnored: (line: ImportLine) => boolean,
): string[] {
  const rows = type === 'csv' || type === 'dek' ? lines : [];
  const missed = rows
    .filter((line) => !line.card && !line.ignore && !isLineIgnored(line) && !isFurniture(line))
    .map(({ parsed, text }) => parsed?.name || text.join(','));
  return [...new Set([...asWritten(failures, lines), ...missed])];
}

/** The importer reports names in lower case. This spells them as their lines do. */
export function asWritten(names: readonly string[], lines: readonly ImportLine[]): string[] {
  const texts = new Map(lines.map(({ parsed, text }) => [parsed?.name, text.join(',')]));
  return names.map((name) => {
    const spelling = new RegExp(Strings.escapeRegExp(name), 'i');
    return spelling.exec(texts.get(name) ?? '')?.[0] ?? name;
  });
}

/** A line of dashes, or a header too short for the importer to be sure of it. */
function isFurniture({ text, parsed }: ImportLine): boolean {
  const nameLabels: readonly string[] = LABELS_REQUIRED.LABELS_NAME;
  return /^[\s-]+$/.test(text.join('')) || nameLabels.includes(parsed?.name.toLowerCase() ?? '');
}
