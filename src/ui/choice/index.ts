export * from './choice-component';
