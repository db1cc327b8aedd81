export * from './card-list-helper';
export * from './list-entries';
