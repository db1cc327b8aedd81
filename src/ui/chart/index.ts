export * from './chart-component';
export * from './chart-defaults';
export * from './chart-module';
export * from './chart-options';
export * from './chart-palette';
export * from './chart-source';
