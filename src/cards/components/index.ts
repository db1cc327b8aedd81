export * from './indicators';
export * from './name';
export * from './picture';
export * from './set-img';
export * from './shared';
export * from './symbol';
