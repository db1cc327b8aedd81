export * from './install-service';
