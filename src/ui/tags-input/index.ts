export * from './tag-chip-component';
export * from './tags-input-colors';
export * from './tags-input-component';
export * from './tags-input-module';
