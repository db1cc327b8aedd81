export * from './in-app-url';
export * from './page-url';
