import type { BuildVersion } from './build-version';

/** What the build script learned about this build; `scripts/settings.mjs` writes it. */
interface BuildSettings {
  production?: boolean;
  version?: BuildVersion;
  values?: Record<string, string | undefined>;
}

/** `BuildSettings` as JSON. */
declare const QUIVANE_BUILD: string | undefined;

export const BUILD: BuildSettings =
  typeof QUIVANE_BUILD === 'undefined' ? {} : (JSON.parse(QUIVANE_BUILD) as BuildSettings);

export function setting(name: string, fallback = ''): string {
  return BUILD.values?.[name] || fallback;
}

/** A URL setting without a closing slash; a relative one is taken from the page's origin. */
export function urlSetting(name: string, fallback: string): string {
  return new URL(setting(name, fallback), location.origin).href.replace(/\/$/, '');
}
