export * from './shared-ui-module';
