export * from './form-control-base';
