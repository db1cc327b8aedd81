export * from './card-viewer-options';
export * from './card-viewer-service';
export * from './viewed-card';
