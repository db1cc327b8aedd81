export * from './crash-report-error-handler';
export * from './tracking-service';
