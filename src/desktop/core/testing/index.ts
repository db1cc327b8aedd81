export * from './made-up-game';
export * from './made-up-log';
export * from './tracker-bed';
