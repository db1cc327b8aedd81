export * from './decode-text';
export type { Edited, MaybeText } from './maybe-text';
export type { NestedTokens } from './parse-parenthesis';
export * from './regex-exerpt';
export * from './search-modifiers';
export type { SplitCallback, SplitOptions, SplitState } from './split-custom';
export * from './strings';
