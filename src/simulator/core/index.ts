export * from './records';
export * from './rules';
export * from './engine';
export * from './store';
export * from './participants';
export * from './live';
