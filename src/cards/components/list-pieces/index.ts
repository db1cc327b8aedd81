export * from './card-group-header-component';
export * from './card-list-item-prices-component';
export * from './infinite-scroll-component';
