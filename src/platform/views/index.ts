export * from './dynamic-component-service';
export * from './modal-factory';
export * from './remember-focus';
