export * from './cards-routes-primary';
export * from './cards-routes-detail';
