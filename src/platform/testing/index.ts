export * from './test-device';
export * from './test-filesystem';
