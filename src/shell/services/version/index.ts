export * from './version-service';
