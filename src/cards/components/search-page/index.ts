export * from './end-of-results-component';
export * from './search-controls-component';
export * from './search-menu-items-component';
export * from './search-page-controller';
export * from './sort-mode-text';
export * from './display-mode-component';
export * from './filters-button-component';
export * from './paged-search';
