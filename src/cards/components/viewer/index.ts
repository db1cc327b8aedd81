export * from './card-viewer-options';
export * from './card-viewer-service';
export * from './details-route-pipe';
export * from './viewed-card';
