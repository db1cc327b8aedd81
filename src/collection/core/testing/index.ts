export * from './binder-fixtures';
export * from './start-collection';
