export * from './amounts';
export * from './currency-config';
export * from './currency-formats';
export * from './currency-formatter';
export * from './detect-currency';
