export * from './quantity-filter-options-component';
export * from './collection-search-options-component';
