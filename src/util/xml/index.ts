export * from './json-converter';
