export * from './app-links-service';
export * from './browser-service';
export * from './cards-preferences-link';
export * from './landing-pages';
export * from './form-too-long-error';
export * from './legal-links-service';
