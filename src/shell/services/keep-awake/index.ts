export * from './keep-awake-service';
