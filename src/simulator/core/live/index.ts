export * from './live-debug';
export * from './realtime-service';
export * from './shared-simulation-service';
export * from './simulation-invites-service';
export * from './simulation-realtime-sync';
