export * from './analysis-routes';
