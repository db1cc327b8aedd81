export * from './tag';
export * from './color-picker';
export * from './editing';
export * from './lists';
export * from './changes';
export * from './form-rows';
export * from './import-guide';
export * from './conflict';
