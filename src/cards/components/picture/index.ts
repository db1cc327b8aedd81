export * from './card-img-component';
