export * from './binder-actions-options';
export * from './binder-actions-service';
export * from './binder-routes';
