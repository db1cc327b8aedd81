export const COLUMN_SIZES = ['tiny', 'small', 'medium', 'large'] as const;

export type ColumnSize = (typeof COLUMN_SIZES)[number];

export const COLUMN_WIDTHS: Readonly<Record<ColumnSize, number>> = {
  tiny: 120,
  small: 190,
  medium: 220,
  large: 245,
};

export interface ColumnGrid {
  baseWidth: number;
  columns: number;
  /** How many of the columns the side panel takes while it is docked. */
  detailColumns: number;
}

const PANEL_FROM = 767.9;

/** The columns of cards that a window of this width has. An unknown size counts as small. */
export function columnGrid(size: string, windowWidth: number): ColumnGrid {
  const known = COLUMN_SIZES.find((name) => name === size) ?? 'small';
  const baseWidth = COLUMN_WIDTHS[known];
  const isTiny = known === 'tiny';
  const fitting = Math.min(Math.max(Math.floor(windowWidth / baseWidth), 2), 10);
  return {
    baseWidth,
    columns: fitting === 3 && !isTiny ? 4 : fitting,
    detailColumns: windowWidth < PANEL_FROM ? 0 : isTiny ? 3 : 2,
  };
}
