export * from './card-add-to-menu-options';
export * from './card-add-to-menu-service';
export * from './move-saver';
