export * from './clean-json';
export * from './messaging-client';
export * from './native-push-provider';
export * from './notification-service';
export * from './notification-state';
export * from './push-message';
export * from './push-provider';
export * from './web-push-provider';
