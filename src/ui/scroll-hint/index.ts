export * from './scroll-hint-component';
export * from './scroll-hint-module';
