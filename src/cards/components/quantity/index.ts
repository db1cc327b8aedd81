export * from './quantity-gatherer';
export * from './step-label';
