export * from './theme-service';
