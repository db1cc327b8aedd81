const LEAVES_THE_APP = /^([a-z][a-z\d+.-]*:|\/[/\\]|\\)/i;

/**
 * Vets a URL that came from outside (`returnURL`, `deeplinkURL`, `backURL`…) before it becomes
 * a link or a navigation. Gives it trimmed, or nothing when it could lead out of the application.
 */
export function inAppUrl(address: unknown): string | undefined {
  if (typeof address !== 'string') return undefined;
  // Browsers skip control characters when they read a URL: "/\t/host" names another host.
  const asRead = address.replace(/\p{Cc}/gu, '').trim();
  return asRead && !LEAVES_THE_APP.test(asRead) ? address.trim() : undefined;
}
