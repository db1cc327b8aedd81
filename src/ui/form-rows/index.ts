export * from './choice-row-component';
export * from './segment-bar-component';
export * from './text-row-component';
export * from './toggle-row-component';
