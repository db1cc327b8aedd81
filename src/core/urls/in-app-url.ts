const LEAVES_THE_APP = /^([a-z][a-z\d+.-]*:|\/[/\\]|\\)/i;

/**
 * Vets a URL that came from outside (`returnURL`, `deeplinkURL`, `backURL`…) before it becomes
 * a link or a navigation. Gives it trimmed, or nothing when it could lead out of the application.
 */
export function inAppUrl(url: unknown): string | undefined {
  if (typeof url !== 'string') return undefined;
  // Browsers skip control characters when they read a URL: "/\t/host" names another host.
  const asRead = url.replace(/\p{Cc}/gu, '').trim();
  return asRead && !LEAVES_THE_APP.test(asRead) ? url.trim() : undefined;
}
