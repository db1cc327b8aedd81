export * from './card-predicates';
export * from './card-sort-mode';
export * from './sort-by-mode';
