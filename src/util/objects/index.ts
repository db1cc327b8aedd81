export * from './equal';
export * from './objects';
export * from './own-keys';
