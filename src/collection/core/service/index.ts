export * from './binder-entry-editor';
export * from './binder-loader';
export * from './binder-selector';
export * from './binder-totals';
export * from './collection-service';
export * from './collection-settings';
export * from './binder-pricing';
