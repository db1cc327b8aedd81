export * from './binder-picker-options';
export * from './binder-picker-service';
