export * from './card-stats';
export * from './structured-price';
export * from './valuation';
