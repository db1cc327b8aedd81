export * from './format-names';
export * from './metagame-cache';
export * from './metagame-client';
export * from './metagame-module';
export * from './metagame-query';
export * from './metagame-records';
export * from './metagame-service';
export * from './metagame-store';
