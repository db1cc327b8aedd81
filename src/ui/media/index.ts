export * from './media-config';
export * from './media-module';
export * from './media-query-parser';
export * from './media-reflection';
export * from './media-service';
export * from './media-signal';
export * from './whenmedia-pipe';
