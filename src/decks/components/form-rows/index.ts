export * from './card-size-row-component';
export * from './icon-row-component';
export * from './tags-row-component';
