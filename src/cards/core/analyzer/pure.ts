export * from './card-abilities';
export * from './card-colors';
export * from './card-rules';
