export * from './decklist-view-page-module';
