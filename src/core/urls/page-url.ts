/** The full URL as the browser shows it, which may be ahead of or behind the router's. */
export function getCurrentHref(): string {
  return location.href;
}

/** Percent-decodes a text; one that cannot be decoded ("100%") stays as it is. */
export function decodeLeniently(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

function firstValuesOf(href: string): Map<string, string> | undefined {
  const query = href.split('?')[1];
  if (query === undefined) return undefined;
  const values = new Map<string, string>();
  for (const pair of query.split('&').filter(Boolean)) {
    const [encodedName = '', ...value] = pair.split('=');
    const name = decodeLeniently(encodedName);
    if (!values.has(name)) values.set(name, decodeLeniently(value.join('=')));
  }
  return values;
}

/** The first value of a query parameter: null when it is absent, nothing without any query. */
export function getQueryParam(name: string, href = getCurrentHref()): string | null | undefined {
  const values = firstValuesOf(href);
  return values && (values.get(name) ?? null);
}

export function getQueryParams(href = getCurrentHref()): Record<string, string> {
  return Object.fromEntries(firstValuesOf(href) ?? []);
}
