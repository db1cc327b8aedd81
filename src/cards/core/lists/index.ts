export * from './card-list-helper';
