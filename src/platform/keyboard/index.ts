export * from './key-combination';
export * from './shortcut';
export * from './shortcut-service';
export * from './shortcuts';
export * from './shortcuts-help';
export * from './top-page';
