export * from './add-to';
export * from './menus';
export * from './picker';
export * from './sharing';
