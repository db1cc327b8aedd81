export * from './card-grid-component';
export * from './grid-dimensions';
export * from './grid-templates';
