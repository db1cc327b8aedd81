export * from './card-replies';
export * from './card-search-client';
export * from './cards-module';
export * from './paginator';
export type {
  PaginatedContent,
  PaginatedInfiniteScroll,
  PaginatedVirtualScroll,
} from './paginator-controls';
export * from './ref-population-options';
export * from './card-refs';
