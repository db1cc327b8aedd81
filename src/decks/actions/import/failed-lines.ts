import type { ImportLine, ImportResult } from '#decks/core';
import { Strings } from '#util';

/** What could not be imported, each name once. A row without a name goes by its text. */
export function failedLines(
  { type, lines, failures }: ImportResult,
  isLineIgnored: (line: ImportLine) => boolean,
): string[] {
  const rows = type === 'csv' || type === 'dek' ? lines : [];
  const missed = rows
    .filter((line) => !line.card && !line.ignore && !isLineIgnored(line))
    .map(({ parsed, text }) => parsed?.name || text.join(','));
  return [...new Set([...asWritten(failures, lines), ...missed])];
}

/**
 * The importer reports names in lower case. This spells them as their lines do, and adds the card
 * that is named alike: "Fireball → Delayed Blast Fireball".
 */
export function asWritten(names: readonly string[], lines: readonly ImportLine[]): string[] {
  const byName = new Map(lines.map((line) => [line.parsed?.name, line]));
  return names.map((name) => {
    const { text = [], card } = byName.get(name) ?? {};
    const written = spellingIn(text, name);
    return card ? `${written} → ${card.name}` : written;
  });
}

/** What the lines ask for that came in as another printing or finish: "Opt (XLN) 65". */
export function substitutedLines(lines: readonly ImportLine[]): string[] {
  const substituted = lines.filter(({ isSubstitute, isGuess }) => isSubstitute && !isGuess);
  const texts = substituted.flatMap(({ text, card, parsed, lacksFinish }) => {
    const set = parsed?.set_code?.toUpperCase() || spellingIn(text, parsed?.set_name ?? '');
    const parts = [card?.name, set && `(${set})`, parsed?.collector_number, lacksFinish];
    return card ? parts.filter(Boolean).join(' ') : [];
  });
  return [...new Set(texts)];
}

/** The lines that may say more of their copies than was read. */
export function unsureLines(lines: readonly ImportLine[]): string[] {
  return lines.filter(({ isUnsure }) => isUnsure).map(({ text }) => text.join(',').trim());
}

function spellingIn(text: readonly string[], name: string): string {
  return new RegExp(Strings.escapeRegExp(name), 'i').exec(text.join(','))?.[0] ?? name;
}
