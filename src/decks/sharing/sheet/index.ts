export * from './deck-split-pdf-pages';
export * from './decksheet';
