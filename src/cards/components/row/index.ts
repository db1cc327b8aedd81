export * from './card-list-item-component';
