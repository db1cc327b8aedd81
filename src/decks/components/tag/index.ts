export * from './readable-text-color';
export * from './tag-component';
