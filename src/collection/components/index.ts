export * from './quantities';
export * from './search';
