export * from './device';
export * from './gestures';
export * from './keyboard';
