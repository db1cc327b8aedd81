export * from './collection-routes-detail';
export * from './collection-routes-primary';
