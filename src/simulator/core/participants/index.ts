export * from './simulation-participants-service';
