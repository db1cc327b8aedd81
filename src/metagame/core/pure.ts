export * from './format-names';
export * from './metagame-records';
