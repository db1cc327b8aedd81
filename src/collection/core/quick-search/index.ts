export * from './binder-quick-search';
