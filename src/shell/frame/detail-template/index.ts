export * from './template-detail-component';
