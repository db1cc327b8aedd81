export * from './card-cache-query';
export * from './card-database';
export * from './card-populate-options';
export * from './card-populater';
export * from './population-context';
