import type { CardIndex } from '../search/card-index';
import type { Column } from '../search/column';

const UNPLAYABLE_LAYOUT = /token|emblem|art_series/;

/**
 * The printings of other cards that resemble the given ones, best first. A card earns a point for
 * each creature type and each keyword that it shares with one of them, so that the tenth Goblin of
 * a deck counts for more than its only Wizard. Cards without a point are left out.
 */
export function kindredRows(index: CardIndex, oracleIds: readonly string[]): number[] {
  const printings = [...new Set(oracleIds)].map((id) => index.rowsWith('oracle_id', id));
  const cards = printings.flatMap((rows) => rows[0] ?? []);
  const isCreature = index.column('card_faces.types').where((types) => types.includes('creature'));
  const byType = pointsIn(index.column('card_faces.subtypes'), cards.filter(isCreature));
  const byKeyword = pointsIn(index.column('keywords'), cards);
  const isUnplayable = index.column('layout').where(([name = '']) => UNPLAYABLE_LAYOUT.test(name));

  const given = new Set(printings.flat());
  const pointsOf = (row: number) => byType(row) + byKeyword(row);
  return index.rows
    .filter((row) => pointsOf(row) > 0 && !given.has(row) && !isUnplayable(row))
    .sort((a, b) => pointsOf(b) - pointsOf(a));
}

/** For any row, how often its values in the column occur among the given cards. */
function pointsIn(column: Column, cards: readonly number[]): (row: number) => number {
  const counts = new Map<string, number>();
  for (const value of cards.flatMap((row) => [...new Set(column.entryAt(row))])) {
    counts.set(value, (counts.get(value) ?? 0) + 1);
  }
  const points = column.entries.map((entry) =>
    [...new Set(entry)].reduce((sum, value) => sum + (counts.get(value) ?? 0), 0),
  );
  return (row) => points[column.codeAt(row)] ?? 0;
}
