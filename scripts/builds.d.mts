/**
 * Types `ensureBuild` for TypeScript callers, with the keys of `BUILDS` as its names.
 */
export type BuildName = 'app' | 'blank' | 'gallery' | 'gallery-release';

export function ensureBuild(name: BuildName): Promise<void>;
