export * from './draw-card';
export * from './draw-channel-logo';
export * from './draw-scene';
export * from './draw-set-symbol';
