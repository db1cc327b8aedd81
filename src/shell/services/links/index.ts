export * from './app-links-service';
export * from './browser-service';
export * from './landing-pages';
export * from './form-too-long-error';
