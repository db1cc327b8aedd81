export * from './card-fixtures';
export * from './memory-card-cache-query';
export * from './test-prices';
export * from './provide-test-quick-search';
