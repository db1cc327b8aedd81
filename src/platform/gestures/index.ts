export * from './app-gesture-config';
export * from './gesture-event-plugin';
