export * from './end-when-kept';
export * from './indexed-db-driver';
export * from './key-value-driver';
export * from './key-value-storage';
export * from './key-value-storages';
export * from './web-storage';
export * from './tab-channel';
