export * from './card-lookup';
export * from './csv/parse-csv';
export * from './parse-dek';
export * from './parse-text';
