export * from './users/default-preferences';
