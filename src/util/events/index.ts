export * from './dom-events';
