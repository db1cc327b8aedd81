export * from './access-actions';
export * from './access-guard';
export * from './access-rule';
export * from './access-service';
export * from './auth-guard';
export * from './find-route-data';
export * from './route-guard-base';
export * from './beta-access';
