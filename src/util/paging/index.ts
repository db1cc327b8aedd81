export * from './paged-result';
