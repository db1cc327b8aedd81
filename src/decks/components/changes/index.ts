export * from './card-change';
export * from './change-list-component';
export * from './diff-pieces-component';
export * from './cards-by-id';
