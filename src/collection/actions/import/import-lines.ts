import type { ImportLine } from '#decks/core';
import type { CardPickerResult } from '#search/picker';
import { Arrays, Numbers } from '#util';
import type { ImportedEntry } from './binder-import-result';

/** A line of the preview. */
export interface PreviewLine extends ImportLine {
  /** Present on a corrected line: what it had before its first correction. */
  original?: Pick<ImportLine, 'card' | 'parsed'>;
}

/** In rising order of severity. */
export const IMPORT_LINE_STATUSES = [
  'valid',
  'corrected',
  'ignored',
  'warnings',
  'errors',
] as const;
export type ImportLineStatus = (typeof IMPORT_LINE_STATUSES)[number];

export const RESULT_FILTERS = [
  'all results',
  'successful',
  'corrected',
  'warnings',
  'errors',
  'ignored',
] as const;
export type ResultFilter = (typeof RESULT_FILTERS)[number];

export interface LineTests {
  isHeaderRow(cells: string[]): boolean;
  isLineIgnored(line: ImportLine): boolean;
}

/** Further down, a row that looks like a header is a mistake. */
const HEADER_LINES = 10;
const NO_CARDS = 'No matching cards found.';

/** Decides of each line without a usable card whether it is an error or can be ignored. */
export function markLines(lines: readonly ImportLine[], tests: LineTests): PreviewLine[] {
  const hasOwned = lines.some(({ card, isWish }) => card && !isWish);
  return lines.map((line, position) => {
    if (line.card) {
      if (line.isWish && hasOwned) return { ...line, ignore: true };
      const isEmpty = !line.card.quantity && !tests.isHeaderRow(line.text);
      return isEmpty ? { ...line, err: new Error('Quantity is zero. Ignoring.') } : line;
    }
    if (isHarmless(line, position, tests)) return { ...line, ignore: true };
    if (line.text.length <= 1) return { ...line, err: line.err ?? new Error(NO_CARDS) };
    return { ...line, warning: line.warning || 'No match found.', err: new Error(NO_CARDS) };
  });
}

function isHarmless(line: ImportLine, position: number, tests: LineTests): boolean {
  if (line.ignore || line.text.every((cell) => !cell.trim())) return true;
  if (line.text.length > 1) return position < HEADER_LINES && tests.isLineIgnored(line);
  // A heading of a text list has no parsed fields, but a misspelt card has.
  return tests.isLineIgnored(line) || !(line.parsed || line.err);
}

/** An ignored line may have a card, such as a wish beside owned cards. */
const isIgnored = (line: PreviewLine): boolean => getLineStatus(line) === 'ignored';

export function getLineStatus(line: PreviewLine): ImportLineStatus {
  if (line.original) return 'corrected';
  if (line.ignore) return 'ignored';
  if (line.err) return 'errors';
  if (line.warning) return 'warnings';
  return line.card ? 'valid' : 'errors';
}

/** Whether the line will add copies. */
export function isLineStatusValid(line: PreviewLine): boolean {
  const status = getLineStatus(line);
  return status !== 'errors' && status !== 'ignored' && (line.card?.quantity ?? 0) > 0;
}

export function filterLines(lines: readonly PreviewLine[], filter: ResultFilter) {
  if (filter === 'all results') return lines;
  return lines.filter((line) =>
    filter === 'successful' ? isLineStatusValid(line) : getLineStatus(line) === filter,
  );
}

export function getWorstStatus(lines: readonly PreviewLine[]): ImportLineStatus {
  const present = new Set(lines.map(getLineStatus));
  return IMPORT_LINE_STATUSES.findLast((status) => present.has(status)) ?? 'valid';
}

export function getLineStats(lines: readonly PreviewLine[]) {
  const cards = lines.flatMap((line) => (isIgnored(line) ? [] : (line.card ?? [])));
  const unique = new Set(cards.map(({ id }) => id)).size;
  return { entries: cards.length, total: Arrays.sum(cards, 'quantity'), unique };
}

/** The line after the user's choice in the card picker. */
export function correctLine(
  line: PreviewLine,
  choice: Partial<CardPickerResult> = {},
): PreviewLine {
  const { original, ...uncorrected } = line;
  if (choice.delete) return { ...uncorrected, ...original };
  if (!choice.selected?.id) return line;
  const { card, parsed } = line;
  const quantity = choice.quantity ?? parsed?.quantity ?? 1;
  const finish = choice.finish ?? parsed?.details.finish ?? 'nonfoil';
  return {
    ...line,
    original: original ?? { card, parsed },
    card: { ...choice.selected, quantity },
    parsed: {
      name: choice.selected.name,
      zone: null,
      ...parsed,
      quantity,
      details: { ...parsed?.details, finish },
    },
  };
}

/** One entry for each line that has a card and copies of it, and isn't ignored. */
export function entriesOfLines(lines: readonly PreviewLine[]): ImportedEntry[] {
  return lines.flatMap((line) => {
    const { card, parsed } = line;
    const quantity = Numbers.ensureInteger(parsed?.quantity ?? card?.quantity);
    if (!card || quantity <= 0 || isIgnored(line)) return [];
    return { id: card.id, oracle_id: card.oracle_id, quantity, details: parsed?.details };
  });
}
