export * from './active-deck-service';
export * from './card-tags';
export * from './deck-groups';
export * from './zone-layout';
export * from './zone-records';
