export * from './collection-access';
export * from './set-actions-options';
export * from './set-actions-service';
