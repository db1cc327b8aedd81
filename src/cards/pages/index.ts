export * from './cards-routes-primary';
