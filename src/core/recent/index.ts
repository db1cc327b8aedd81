export * from './recent-item';
export * from './recent-items-module';
export * from './recent-items-query';
export * from './recent-items-service';
export * from './recent-items-store';
