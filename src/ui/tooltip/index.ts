export * from './create-tooltip';
export * from './hints-service';
export * from './tooltip-directive';
export * from './tooltip-manager-service';
export * from './tooltip-module';
export * from './tooltip-options';
