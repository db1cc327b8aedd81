export * from './signup-routes-primary';
