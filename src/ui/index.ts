/**
 * Passes on the named exports of the geometry and tour folders.
 */
export {};
export * from './geometry';
export * from './tour';
