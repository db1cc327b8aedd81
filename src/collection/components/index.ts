export * from './quantities';
export * from './filters';
export * from './search';
