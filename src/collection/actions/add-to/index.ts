export * from './card-add-to-menu-options';
export * from './card-add-to-menu-service';
