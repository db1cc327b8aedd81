export * from './quantity-gatherer';
