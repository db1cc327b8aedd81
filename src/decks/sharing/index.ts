export * from './bracket';
export * from './sharer';
export * from './sheet';
export * from './texts';
