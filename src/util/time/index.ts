export * from './async-cache';
export * from './debounce';
export * from './task-queue';
export * from './task-set';
export * from './threads';
export * from './throttle';
export * from './time';
export * from './timer';
