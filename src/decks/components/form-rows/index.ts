export * from './card-size-row-component';
export * from './choice-row-component';
export * from './icon-row-component';
export * from './segment-bar-component';
export * from './tags-row-component';
export * from './text-row-component';
export * from './toggle-row-component';
