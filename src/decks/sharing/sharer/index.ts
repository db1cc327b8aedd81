export * from './confirm-unloaded';
export * from './deck-sharer';
export * from './count-unloaded';
