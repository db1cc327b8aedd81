export * from './deck-sync';
