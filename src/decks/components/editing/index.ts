export * from './edit-buffer';
export * from './form-keeper';
export * from './list-bar-buttons-component';
