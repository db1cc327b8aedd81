export * from './card-analyzer';
export * from './pure';
