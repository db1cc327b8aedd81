export type BuildName = 'app' | 'gallery' | 'gallery-release';

export function ensureBuild(name: BuildName): Promise<void>;
