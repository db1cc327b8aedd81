export * from './arrays';
export * from './numbers';
export * from './objects';
export * from './sort';
