export * from './booleans';
