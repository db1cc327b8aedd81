export * from './records';
export * from './analyzer';
export * from './grouping';
export * from './indexing';
export * from './prices';
export * from './sorting';
export * from './pipes';
