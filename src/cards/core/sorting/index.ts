export * from './card-sort-service';
export * from './pure';
