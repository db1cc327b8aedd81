export * from './deck-tags-service';
export * from './tag-filter-service';
export * from './tag-preference-exchange';
export * from './tag-names';
export * from './tag-list';
export * from './tag-prefs';
