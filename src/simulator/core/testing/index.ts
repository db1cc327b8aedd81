export * from './first-version-table';
export * from './table-decks';
export * from './test-player';
