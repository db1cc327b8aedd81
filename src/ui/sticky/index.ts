export * from './sticky-header-component';
export * from './sticky-header-module';
