export * from './active-binder-service';
export * from './card-version-change-service';
export * from './binder-source';
