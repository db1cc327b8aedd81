export * from './price-motion-control-component';
