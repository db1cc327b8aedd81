export * from './content-routes-detail';
export * from './content-routes-primary';
