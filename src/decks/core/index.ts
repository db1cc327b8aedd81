export * from './records';
export * from './card-lists';
export * from './rules';
