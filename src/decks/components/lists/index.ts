export * from './featured-cards-of';
export * from './list-pipeline';
export * from './list-thumbnail-component';
export * from './lists-notice-component';
export * from './match-excerpt-component';
export * from './overview-search';
