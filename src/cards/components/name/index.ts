export * from './card-name-component';
