export const CARD_DATABASE_NAME = 'cardcache';
export const LATEST_VERSION = 1;
export const CARD_TABLE = 'cards';
export const CARD_KEY = 'id';

/** The fields of each index. */
export const CARD_INDEXES = [
  ['collector_number'],
  ['name'],
  ['oracle_id'],
  ['set_code'],
  ['set_code', 'collector_number'],
  ['queried'],
];

/** An index as Dexie names it. */
export function indexName(fields: string[]): string {
  return fields.length > 1 ? `[${fields.join('+')}]` : fields.join();
}
