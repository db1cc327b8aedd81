export * from './deck-summary-component';
