import { HttpHeaders, HttpResponse } from '@angular/common/http';

export interface CacheEntry {
  checksum?: string;
  /** JSON text, or the value itself when it was saved with `raw`. */
  value: unknown;
  /** When it was saved, in epoch milliseconds. Older entries don't say. */
  saved?: number;
  /** Epoch milliseconds. */
  expires: number;
  /** "response", a blob's MIME type, or the kind of the value. */
  type: string;
  groupKey: string;
}

export interface KeyedCacheEntry extends CacheEntry {
  key: string;
}

export interface CacheOptions {
  groupKey?: string;
  /** The lifetime in seconds. */
  ttl?: number;
  /** `getClearings` before the value was requested. After a later clearing it isn't stored. */
  since?: number;
  /** Stored with the value; a read that names another one misses. */
  checksum?: string;
  /** Keeps the value as a structured value instead of JSON text. */
  raw?: boolean;
  /** Whether a delayed load asks the source only for an expired value, or always. */
  delayType?: 'expired' | 'all';
  /** The field under which a delayed load marks cached values with `fromCache`. */
  metaKey?: string;
}

interface StoredResponse {
  status: number;
  statusText: string;
  headers: Record<string, string | string[]>;
  url: string | null;
  body: unknown;
  _body?: unknown;
}

const RESPONSE_FIELDS = ['status', 'statusText', 'headers', 'url', 'body'];

export function encodeCacheValue(value: unknown, raw = false): Pick<CacheEntry, 'value' | 'type'> {
  const plain = value instanceof HttpResponse ? plainResponse(value) : value;
  return {
    value: raw ? plain : JSON.stringify(plain),
    type: isStoredResponse(plain) ? 'response' : typeof plain,
  };
}

export function decodeCacheValue({ value }: CacheEntry, raw = false): unknown {
  const decoded: unknown = raw ? value : JSON.parse(String(value));
  if (!isStoredResponse(decoded)) return decoded;
  const { status, statusText, headers, url, body, _body } = decoded;
  return new HttpResponse({
    status,
    statusText,
    headers: new HttpHeaders(headers),
    url: url ?? undefined,
    body: _body ?? body,
  });
}

// The client's header set keeps its contents in maps, which JSON would lose.
function plainResponse(response: HttpResponse<unknown>): StoredResponse {
  // eslint-disable-next-line @typescript-eslint/no-deprecated -- a field of the stored format
  const { status, statusText, headers, url, body } = response;
  const named = headers.keys().map((name) => [name, headers.getAll(name) ?? []] as const);
  return { status, statusText, headers: Object.fromEntries(named), url, body };
}

function isStoredResponse(value: unknown): value is StoredResponse {
  return (
    typeof value === 'object' &&
    value !== null &&
    RESPONSE_FIELDS.every((field) => Object.hasOwn(value, field))
  );
}
