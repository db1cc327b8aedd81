export * from './card-fixtures';
