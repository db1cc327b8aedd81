export * from './deck-fixtures';
export * from './start-decks';
