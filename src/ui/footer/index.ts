export * from './footer-actions';
export * from './nav-footer-component';
export * from './nav-footer-module';
