export * from './pure';
export * from './price-service';
