export * from './pure';
export * from './card-valuation-service';
export * from './price-context';
export * from './price-format-service';
export * from './price-motion-service';
