export * from './input-datetime-component';
export * from './input-datetime-module';
