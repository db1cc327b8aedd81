export * from './shared-ui-module';
export * from './ui-bundle-module';
