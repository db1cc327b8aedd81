export * from './pure';
export * from './candidate-searches';
export * from './deck-analyzer';
