export * from './deck-actions-service';
export * from './deck-menu-options';
export * from './edits/undoable-edits';
export * from './import/fit-to-format';
export * from './import/no-deck-imported-error';
export type { SimulateOptions } from './deck-flows';
export type { MoveResult } from './edits/card-mover';
export type { ImportMode } from './import/deck-import';
