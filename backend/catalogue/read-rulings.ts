/*
 * Streams a file of rulings and groups them by oracle id, in the order of the file. Malformed
 * entries are passed over, but a file broken as a whole throws.
 */
import { isPlainRecord } from '#util';
import type { FullCard } from './full-card';
import { readBulkFile } from './read-bulk-file';

/** Reads a JSON array of `{ oracle_id, published_at, comment }` into rulings by oracle id. */
export async function readRulings(file: string): Promise<Map<string, FullCard['rulings']>> {
  const rulings = new Map<string, FullCard['rulings']>();
  try {
    for await (const record of readBulkFile(file, () => undefined)) {
      // This also drops the `undefined` that stands for an entry that is no JSON.
      if (!isPlainRecord(record)) continue;
      const { oracle_id: id, published_at: date, comment: text } = record;
      if (typeof id !== 'string' || typeof date !== 'string' || typeof text !== 'string') continue;
      rulings.set(id, [...(rulings.get(id) ?? []), { date, text }]);
    }
  } catch (cause) {
    throw new Error(`its rulings in ${file}: ${(cause as Error).message}`, { cause });
  }
  return rulings;
}
