export * from './splash-page-module';
