const DECKS = '/decks';

/** The route to which an absolute URL leads; none for a short link that names no deck. */
export function routeOfLink(url: string, shortLinkDomain: string): string | undefined {
  const { hostname, pathname, search } = new URL(url);
  if (!shortLinkDomain || !hostname.endsWith(shortLinkDomain)) return pathname + search;
  if (!pathname.startsWith(DECKS)) return undefined;
  return `${DECKS}/v1${pathname.slice(DECKS.length)}${search}`;
}
