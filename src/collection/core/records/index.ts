export * from './binder-filters';
export * from './binder-modes';
export * from './binder-patch-request';
export * from './binder';
export * from './not-found-binder';
export * from './sample-binder-ids';
