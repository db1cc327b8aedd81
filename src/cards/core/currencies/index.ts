export * from './pure';
export * from './currency-service';
