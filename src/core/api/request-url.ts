export type QueryValue = string | number | boolean | null | undefined;

/** Raw values by name, sent in this order. A list repeats its name; nil and "" are left out. */
export type RequestQuery = Readonly<Record<string, QueryValue | readonly QueryValue[]>>;

/** The raw segments of a path, one for each step: `['decks', id, 'changes']`. */
export type RequestPath = readonly (string | number)[];

/** Commas, colons and at signs mean nothing inside a segment or a value, so they stay readable. */
function encode(value: QueryValue): string {
  return encodeURIComponent(String(value).toWellFormed()).replace(/%2C|%3A|%40/g, (escape) =>
    decodeURIComponent(escape),
  );
}

export class UrlEncoder {
  /** Encodes a text as one segment of a path. */
  static url(text: string | number): string {
    // Browsers resolve these even when percent-encoded, so no spelling of them is safe.
    if (text === '.' || text === '..') throw new Error(`"${text}" cannot be part of a path.`);
    return encode(text);
  }
}

/** The encoded query, without the question mark. */
export function queryText(query: RequestQuery): string {
  return Object.entries(query)
    .flatMap(([name, values]) =>
      [values]
        .flat()
        .filter((value) => value != null && value !== '')
        .map((value) => `${encode(name)}=${encode(value)}`),
    )
    .join('&');
}

/** Builds the URL of a request from raw values: never encode what you hand in. */
export function requestUrl(base: string, path: RequestPath, query: RequestQuery = {}): string {
  const href = [base, ...path.map(UrlEncoder.url)].join('/');
  const search = queryText(query);
  return search ? `${href}?${search}` : href;
}
