export * from './card-indicators-component';
