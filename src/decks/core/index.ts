export * from './records';
export * from './card-lists';
export * from './rules';
export * from './import';
export * from './export';
