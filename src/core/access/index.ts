export * from './find-route-data';
export * from './route-guard-base';
