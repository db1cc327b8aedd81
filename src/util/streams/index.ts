export * from './allowed-or-default';
export * from './boolean-streams';
export * from './distinct';
export * from './pausable';
export * from './share-distinct';
export * from './subscription-bag';
export * from './switch-to-fallback';
export * from './derive';
