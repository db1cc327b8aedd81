export * from './debug-tap';
