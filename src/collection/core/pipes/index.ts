export * from './binder-pipes';
export * from './binder-precacher';
export * from './precache-binder-pipe';
