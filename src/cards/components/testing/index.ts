export * from './show-piece';
