export * from './card-actions-options';
export * from './card-actions-service';
export * from './share-entries';
