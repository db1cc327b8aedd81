export * from './records';
export * from './analyzer/pure';
export * from './grouping';
export * from './indexing/card-index';
export * from './prices/pure';
export * from './sorting/pure';
export * from './query';
