export * from './quantities';
export * from './search';
export * from './entry-details';
