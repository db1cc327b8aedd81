export * from './tournament-routes-detail';
export * from './tournament-routes-primary';
