export * from './draw-card';
export * from './draw-set-symbol';
