export * from './records';
export * from './card-lists';
export * from './rules/pure';
export * from './import/pure';
export * from './tags/tag-names';
