export * from './card-list-importer';
export * from './import-options';
export * from './import-result';
export * from './import-vocabulary';
export * from './line-matchers';
export * from './import-lookup-error';
