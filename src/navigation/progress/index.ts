export * from './progress-bar-component';
export * from './request-progress';
