export * from './cached-date-transform';
export * from './dates';
