export * from './deck-picker-options';
export * from './deck-picker-service';
export * from './list-picker';
export * from './list-picker-component';
export * from './list-picker-opener';
export * from './list-picker-options';
