export * from './desktop-bridge-service';
export * from './desktop-store';
