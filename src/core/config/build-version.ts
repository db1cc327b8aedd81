export interface SemanticVersion {
  major: number;
  minor: number;
  patch: number;
  version: string;
}

/** What source control said about the sources when the build was made. */
export interface BuildVersion {
  version: string;
  hash: string;
  tag: string;
  distance: string;
  suffix: string;
  raw: string;
  semver: SemanticVersion | null;
  semverString: string;
  dirty: boolean;
  time?: string;
}

export const DEVELOPMENT_VERSION: BuildVersion = {
  version: 'DEV',
  hash: '__hash__',
  tag: '__tag__',
  distance: '__distance__',
  suffix: '__suffix__',
  raw: '__raw__',
  semver: null,
  semverString: '__semverString__',
  dirty: true,
};

export function versionStringOf({ version, hash }: BuildVersion): string {
  return `${version}-${hash}`;
}

/** The epoch for a build that does not know its time. */
export function buildTimeOf({ time }: BuildVersion): Date {
  return new Date(Date.parse(time ?? '') || 0);
}
