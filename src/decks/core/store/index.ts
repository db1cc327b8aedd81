export * from './deck-sort';
export * from './deck-ui';
export * from './decks-query';
export * from './decks-state';
export * from './decks-store';
