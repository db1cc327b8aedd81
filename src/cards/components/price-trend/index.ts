export * from './price-motion-chart';
export * from './price-trend-chart';
