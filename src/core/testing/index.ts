export * from './provide-test-core';
export * from './mock-http';
export * from './test-user';
export * from './provide-local-backend';
