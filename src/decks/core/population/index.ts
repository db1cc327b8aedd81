export * from './cached-deck-populater';
export * from './deck-populater';
export * from './decks-cache';
export * from './populate-zones';
