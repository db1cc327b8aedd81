/** How many entries each column of the form holds. */
export const ROWS = { left: 32, right: 29, rightAboveSideboard: 12, sideboard: 15 } as const;

/** In points, as all measures of the sheet. A US Letter page has 612 by 792, from the top left. */
export const ROW_HEIGHT = 18;

/** The left end of each column's first rule. */
export const COLUMNS = {
  left: { x: 62, y: 186 },
  right: { x: 336, y: 186 },
  sideboard: { x: 336, y: 438 },
} as const;

export type SheetColumn = (typeof COLUMNS)[keyof typeof COLUMNS];
