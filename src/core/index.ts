export * from './config';
export * from './access';
export * from './address';
export * from './api';
