export * from './card-index';
export * from './card-indexer';
