export * from './simulator-interaction-service';
export * from './simulator-service';
export type { CascadeCallbacks } from './cascade';
export type { MoveOptions, MoveXOptions } from './moves';
export type { TokenOptions } from './tokens';
