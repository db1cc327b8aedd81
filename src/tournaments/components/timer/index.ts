export * from './tournament-round-timer-component';
export * from './tournament-round-timer-module';
