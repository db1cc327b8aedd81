export * from './dynamic-component-service';
export * from './modal-factory';
