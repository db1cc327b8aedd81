export * from './collection-query';
export * from './collection-state';
export * from './collection-store';
