export * from './binder-sharer';
