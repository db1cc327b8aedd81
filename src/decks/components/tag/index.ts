export * from './tag-component';
