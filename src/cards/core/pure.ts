export * from './records';
export * from './analyzer/pure';
