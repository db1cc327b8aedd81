export * from './flipper-component';
export * from './scrollable-panel-component';
export * from './scrollable-panel-module';
