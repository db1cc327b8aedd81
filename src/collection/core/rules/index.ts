export * from './binder-analyzer';
export * from './binder-checksum';
export * from './binder-contents';
export * from './binder-names';
export * from './binder-sort';
export * from './filter-by-quantity';
export * from './index-lookups';
export * from './is-inventory-binder';
