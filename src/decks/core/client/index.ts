export * from './decks-client';
export * from './decks-service-address';
