export * from './deck-exporter';
export * from './deck-labels';
export * from './deck-to-arena';
export * from './deck-to-text';
