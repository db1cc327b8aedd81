export * from './deck-entry-editor';
export * from './deck-loader';
export * from './decks-service';
