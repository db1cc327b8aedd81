export * from './metagame-routes-detail';
export * from './metagame-routes-primary';
