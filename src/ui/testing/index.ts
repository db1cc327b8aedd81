export * from './fake-overlays';
export * from './render';
