export * from './connection-monitor';
export * from './document-events';
export * from './focus-helper';
export * from './host-element';
export * from './last-input';
export * from './scoped-timer';
export * from './when-element-ready';
