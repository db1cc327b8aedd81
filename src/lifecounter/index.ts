export * from './life-counter-module';
