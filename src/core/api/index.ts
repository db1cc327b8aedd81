export * from './api-util';
export * from './http-request-error';
export * from './read-all-pages';
export * from './request-params';
export * from './request-url';
export * from './rest-api';
export * from './results';
export * from './service-address';
