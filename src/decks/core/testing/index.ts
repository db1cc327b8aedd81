export * from './deck-fixtures';
