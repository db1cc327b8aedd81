export * from './combined-price-provider';
export * from './price-lookups';
export * from './price-provider';
export * from './price-sort-properties';
export * from './vendor-price-providers';
