export * from './start-binder-actions';
