export * from './list-bar-buttons-component';
