export * from './card-fixtures';
export * from './memory-card-cache-query';
