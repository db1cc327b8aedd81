export * from './import-columns-component';
export * from './import-samples';
export * from './import-text';
