export * from './import-columns-component';
export * from './import-samples';
