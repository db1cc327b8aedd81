import type { CardRow } from './overlay-rows';

/** A sum over the rows of some card types. */
export interface LabelRow {
  name: string;
  quantity: number;
  /** The chance to draw one of them; only for the player's library. */
  percent?: number;
}

export const CHANCE_LABELS = ['Creature', 'Land', 'Instant or Sorcery'];
const PERMANENT_LABELS = ['Enchantment', 'Artifact', 'Planeswalker'];
export const DRAFT_LABELS = ['Creature', 'Land', 'Instant', 'Sorcery', ...PERMANENT_LABELS];
export const NON_LIBRARY_LABELS = ['Creature', 'Land', 'Instant & Sorcery', ...PERMANENT_LABELS];

type Row = Pick<CardRow, 'card_faces' | 'quantity' | 'remaining'>;

export function hasType(row: Pick<Row, 'card_faces'>, type: string): boolean {
  const face = row.card_faces?.[0];
  return !!(face?.types?.includes(type) || face?.supertypes?.includes(type));
}

/** A label's name lists its types, as in "Instant or Sorcery". */
function sumOf(rows: readonly Row[], name: string, field: 'quantity' | 'remaining'): number {
  const types = name.split(/ (?:or|&) /);
  const counted = rows.filter((row) => types.some((type) => hasType(row, type)));
  return counted.reduce((sum, row) => sum + Math.max(0, row[field]), 0);
}

export function countLabels(rows: readonly Row[], names: readonly string[]): LabelRow[] {
  if (!rows.length) return [];
  return names.map((name) => ({ name, quantity: sumOf(rows, name, 'quantity') }));
}

/** Rounded once: the sum of the rows' rounded percents would be far off. The likeliest first. */
export function chanceLabels(rows: readonly Row[], librarySize: number): LabelRow[] {
  const labels = countLabels(rows, CHANCE_LABELS).map(({ name, quantity }) => {
    const share = librarySize ? sumOf(rows, name, 'remaining') / librarySize : 0;
    return { name, quantity, percent: Math.round(share * 100) };
  });
  return labels.sort((a, b) => b.percent - a.percent || a.name.localeCompare(b.name));
}
