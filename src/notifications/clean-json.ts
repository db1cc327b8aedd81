/**
 * Parses a payload that may be JSON text. A record or list is returned as it is. Text that is no
 * JSON gives null, or itself with `preserve`.
 */
export function cleanJSON(payload: unknown, { preserve = false } = {}): unknown {
  if (typeof payload === 'object') return payload;
  try {
    return JSON.parse(payload as string);
  } catch {
    return preserve ? payload : null;
  }
}
