export * from './provide-test-core';
export * from './test-back-end';
export * from './test-user';
export * from './provide-local-backend';
