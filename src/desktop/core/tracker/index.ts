export * from './arena-card-database';
export * from './arena-game';
export * from './arena-match';
export * from './deck-lists';
export * from './game-state-processor';
export type * from './gre-messages';
export * from './records';
