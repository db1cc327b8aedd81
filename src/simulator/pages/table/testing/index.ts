export * from './set-up-table';
