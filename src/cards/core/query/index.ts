export { KEYWORDS_BY_PATH } from './expand-search-property';
export * from './layout-aliases';
export * from './query-operators';
export * from './query-parser';
export type { TermEntry } from './query-syntax';
export * from './search-conditions';
export * from './search-filter';
export * from './search-options';
