export * from './binder-changes';
export * from './edit-binder';
export * from './entry-edits';
export * from './entry-repairs';
export * from './storable-binder';
export * from './take-back-edit';
