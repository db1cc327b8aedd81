export * from './install-events';
export * from './offline-worker';
export * from './reload-page';
