export * from './binder-sync';
export * from './binders-client';
export * from './collection-module';
