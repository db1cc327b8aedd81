export * from './card-panel-component';
