export * from './cards-search-options-page-module';
