export * from './confirm-unloaded';
export * from './deck-sharer';
