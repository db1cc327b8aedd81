export * from './selectable-component';
export * from './selectable-items';
export * from './selectable-module';
export * from './selectable-options';
export * from './selectable-templates';
