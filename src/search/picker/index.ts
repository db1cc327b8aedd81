export * from './card-picker-props';
export * from './card-picker-result';
export * from './card-picker-service';
export * from './card-ref-merge-desc-component';
export * from './card-ref-options-component';
export * from './card-ref-selection';
export * from './reveal-row';
