export * from './simulation-routes';
