export * from './edit-buffer';
export * from './form-keeper';
