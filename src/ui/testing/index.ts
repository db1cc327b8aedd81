export * from './fake-overlays';
