export * from './desktop-routes';
