export * from './client-id-service';
export * from './firebase-app-service';
export * from './locale-service';
export * from './platform-service';
export * from './resized-url';
export * from './script-loader-service';
