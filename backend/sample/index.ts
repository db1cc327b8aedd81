export * from './sample-cards';
