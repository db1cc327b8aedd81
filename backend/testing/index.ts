export * from './build-bulk-card';
export * from './test-backend';
export * from '../decks/sample-deck-ids';
