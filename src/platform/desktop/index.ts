export * from './desktop-shell';
