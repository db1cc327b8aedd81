export * from './app-gesture-config';
export * from './gesture-event-plugin';
export * from './listen-on';
