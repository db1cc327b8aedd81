export * from './quantity-filter-options-component';
