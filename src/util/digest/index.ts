export * from './form-bridge-check';
export * from './md5';
export * from './object-digest';
export * from './xx-hash-32';
