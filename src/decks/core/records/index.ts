export * from './arena-player-stats';
export * from './create-empty-deck';
export * from './deck';
export * from './deck-bracket';
export * from './deck-violation';
export * from './deck-win-record';
export * from './not-found-deck';
export * from './validation-deck-body';
