export * from './card-group';
export * from './card-group-sorter';
export * from './card-grouping';
