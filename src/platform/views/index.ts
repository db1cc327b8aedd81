export * from './dynamic-component-service';
