export * from './decks-routes-primary';
export * from './decks-routes-detail';
