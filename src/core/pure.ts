export * from './sync/lineage';
export * from './users/default-preferences';
