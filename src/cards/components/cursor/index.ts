export * from './card-list-cursor-service';
export * from './card-list-manager';
export * from './card-list-state';
