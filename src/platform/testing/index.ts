export * from './test-device';
export * from './test-filesystem';
export * from './test-storage';
export * from './test-identity';
export * from './test-desktop-shell';
