export * from './numbers';
export * from './rando';
