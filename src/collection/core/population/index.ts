export * from './binder-populater';
export * from './cached-binder-populater';
export * from './collection-cache';
export * from './merge-search-results';
