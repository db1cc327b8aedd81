export * from './crash-report-error-handler';
export * from './tracking-service';
export * from './already-open-error';
