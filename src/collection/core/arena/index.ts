export * from './arena-binder-source';
export * from './arena-binder';
