export * from './constants';
export * from './game-state';
export * from './reduced-deck';
export * from './simulation';
