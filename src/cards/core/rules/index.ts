export * from './rules-data-service';
export * from './rules-document';
export * from './rules-lookups';
export * from './rules-module';
