export * from './keywords-by-path';
export * from './layout-aliases';
export * from './query-operators';
export * from './query-parser';
export type { TermEntry } from './query-syntax';
export * from './search-conditions';
export * from './search-filter';
export * from './search-options';
