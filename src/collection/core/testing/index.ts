export * from './binder-fixtures';
