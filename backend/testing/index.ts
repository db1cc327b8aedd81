export * from './build-bulk-card';
export * from './test-backend';
