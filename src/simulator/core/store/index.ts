export * from './simulation-client';
export * from './simulation-module';
export * from './simulation-query';
export * from './simulation-service';
export * from './simulation-store';
export * from './starting-hand-reporter';
