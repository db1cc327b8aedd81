export * from './sync-context';
export * from './sync-display-modules';
export * from './sync-pipe';
export * from './sync-resolution-button-component';
export * from './sync-resolution-center-component';
export * from './sync-resolution-status-component';
export * from './sync-sign-component';
