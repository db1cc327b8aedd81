export * from './in-app-address';
export * from './page-address';
