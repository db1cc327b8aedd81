export * from './analytics-tag';
