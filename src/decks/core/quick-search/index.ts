export * from './search-lists';
