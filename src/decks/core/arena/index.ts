export * from './arena-account-service';
export * from './arena-collection-service';
export * from './arena-decks-service';
export * from './arena-module';
export * from './arena-api';
