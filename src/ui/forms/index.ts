export * from './custom-validators';
export * from './email-pattern';
export * from './enter-zone';
export * from './form-control-base';
export * from './mark-form-group-touched';
export * from './watch-form';
