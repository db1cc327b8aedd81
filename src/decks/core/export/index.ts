export * from './card-list-exporter';
export * from './card-list-formats';
