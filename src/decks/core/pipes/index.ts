export * from './card-max-quantity-pipe';
export * from './deck-stats-queue';
export * from './deckname-pipe';
export * from './decks-module';
export * from './hypergeometric-pipe';
export * from './precache-deck-pipe';
export * from './zonename-pipe';
