export * from './table-decks';
export * from './test-player';
