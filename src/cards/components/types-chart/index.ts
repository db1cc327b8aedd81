export * from './card-types-chart-source';
