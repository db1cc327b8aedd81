export * from './records';
export * from './rules/pure';
export * from './owned/missing-wanted';
