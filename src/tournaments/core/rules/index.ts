export * from './join-copies';
export * from './players';
export * from './progress';
export * from './registration';
export * from './round-flow';
export * from './rounds';
export * from './swiss-pairing';
