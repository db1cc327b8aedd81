import { md5, type Nil } from '#util';
import { asSnapshot, snapshotOf } from './snapshot';

const IGNORED = ['_id', '__v', 'version', 'updated', 'checksum'];

/** The digest of a deck or a game state. Devices compare it, so the serialisation is fixed. */
export function calculateChecksum(record: object | Nil): string {
  const members = Object.entries(record ?? {}).filter(
    ([key, value]) => value != null && !IGNORED.includes(key),
  );
  return md5(JSON.stringify({ copy: Object.fromEntries(members) }));
}

/** A copy of the record with its own checksum, or with a computed one if it has none. */
export function ensureChecksumExists<T extends { checksum?: string }>(record: T): T {
  const copy = snapshotOf(record);
  return copy.checksum ? copy : withChecksum(copy);
}

/** A copy of the record with a freshly computed checksum. */
export function withChecksum<T extends { checksum?: string }>(record: T): T {
  return asSnapshot({ ...snapshotOf(record), checksum: calculateChecksum(record) });
}
