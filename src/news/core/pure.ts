export * from './content-records';
