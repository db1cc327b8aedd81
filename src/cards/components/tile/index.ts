export * from './card-block-component';
