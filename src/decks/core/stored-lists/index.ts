export * from './display-copies';
export * from './group-cache';
export * from './precache-queue';
export * from './stored-lists-client';
export * from './stored-lists-query';
export * from './stored-lists-sync';
export * from './tag-pref';
