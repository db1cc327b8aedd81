export * from './account-routes-primary';
