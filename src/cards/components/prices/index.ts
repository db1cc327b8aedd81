export * from './card-block-prices-component';
export * from './card-price-component';
export * from './convert-currency-pipe';
export * from './currency-button-component';
export * from './price-component';
