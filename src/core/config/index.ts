export * from './app-constants';
export * from './build-version';
export * from './environment';
