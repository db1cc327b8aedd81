export * from './collection-search';
export * from './follow-owned-copies';
export * from './from-collection';
export * from './owned-copies';
