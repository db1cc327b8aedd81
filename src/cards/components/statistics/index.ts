export * from './distribution-list-component';
export * from './end-of-filter-component';
export * from './list-summary-component';
export * from './list-totals';
export * from './remember-segment';
