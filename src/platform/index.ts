export * from './device';
export * from './gestures';
export * from './keyboard';
export * from './state';
export * from './storage';
export * from './views';
export * from './identity';
