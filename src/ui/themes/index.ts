export * from './readable-text-color';
export * from './theme-service';
