export * from './deck-resolver';
