export * from './cache-entry';
export * from './cache-service';
export * from './cache-storage';
export * from './data-url';
export * from './served-catalogue';
