export * from './nav-filters-button-component';
export * from './nav-filters-component';
export * from './nav-filters-module';
