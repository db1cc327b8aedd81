export * from './active-trade-service';
export * from './trade';
export * from './trade-actions';
export * from './trade-service';
export * from './trade-sides-component';
export * from './trade-totals-component';
