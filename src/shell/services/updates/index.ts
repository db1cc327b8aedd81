export * from './app-update-service';
export * from './desktop-updates';
