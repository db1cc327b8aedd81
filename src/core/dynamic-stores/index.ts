export * from './dynamic-entity-store';
export * from './dynamic-store';
export * from './dynamic-store-options';
