export * from './search-lists';
export * from './deck-quick-search';
