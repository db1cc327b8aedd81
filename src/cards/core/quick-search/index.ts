export * from './match-names';
export * from './quick-search';
export * from './quick-search-messages';
export * from './quick-search-worker';
