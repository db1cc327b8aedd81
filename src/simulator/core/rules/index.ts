export * from './card-control';
export * from './checksum';
export * from './decks-differ';
export * from './placement';
export * from './reduce-deck';
export * from './seat-clocks';
export * from './seats';
export * from './simulation-analyzer';
