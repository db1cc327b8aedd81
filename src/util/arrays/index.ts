export * from './arrays';
