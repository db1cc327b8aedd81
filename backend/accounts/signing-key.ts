import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';

const KEY_BYTES = 32;

/** The key that signs tokens, made at the first start. Deleting its file signs everyone out. */
export function readSigningKey(dataDir: string): Buffer {
  const file = path.join(dataDir, 'signing.key');
  const stored = existsSync(file) ? readFileSync(file) : undefined;
  // A start that was killed halfway may have left an empty file, which would be no secret.
  if (stored && stored.length >= KEY_BYTES) return stored;
  const key = randomBytes(KEY_BYTES);
  writeFileSync(file, key, { mode: 0o600, flush: true });
  return key;
}
