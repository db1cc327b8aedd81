export * from './matching';
export * from './rules';
export * from './tournament';
