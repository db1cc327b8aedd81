export * from './binder-import-service';
