export * from './change-stats';
export * from './conflict-context';
export * from './count-changes';
export * from './list-conflict-component';
