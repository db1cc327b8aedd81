export * from './control-quantity-component';
export * from './quantity-explanation-component';
export * from './quantity-indicator-component';
export * from './quantity-modules';
export * from './quantity-tooltip-factory';
