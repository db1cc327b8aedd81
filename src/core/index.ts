export * from './config';
export * from './access';
export * from './address';
export * from './api';
export * from './cache';
export * from './storage';
