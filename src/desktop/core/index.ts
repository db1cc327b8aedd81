export * from './arena-controller';
export * from './companion/arena-data-service';
export * from './companion/arena-provider';
export * from './tracker';
