export * from './maximum-matching';
export * from './weighted-graph';
