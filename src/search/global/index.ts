export * from './global-search-page-module';
