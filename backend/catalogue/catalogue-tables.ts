import type { Database } from '../database';
import type { CatalogueSet } from './set-collector';

/** Facts about the catalogue as a whole, stored beside its cards. */
export interface CatalogueFacts {
  /** Tells whether the source has changed since it was loaded. */
  fingerprint: string;
  /** Only the sample has made-up prices and a made-up price history. */
  isSample: boolean;
  /** The day of the bulk file, such as "2026-03-01". */
  day?: string;
  sets: CatalogueSet[];
  /** The origins of the records' own image URLs. */
  pictureOrigins: string[];
  /** All rows in the order of a search that asks for none. Those of former cards follow them. */
  order: number[];
  /** The oracle ids of former cards, each with that of the same card in the loaded file. */
  successors?: Record<string, string>;
}

const CARDS = `(
  row INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE COLLATE NOCASE,
  oracle_id TEXT NOT NULL,
  record TEXT NOT NULL
)`;

/** Empties the catalogue's tables, or makes them. The cards so far become `former_cards`. */
export function resetCatalogueTables(database: Database): void {
  database.exec(`
    CREATE TABLE IF NOT EXISTS cards ${CARDS};
    ALTER TABLE cards RENAME TO former_cards;
    DROP TABLE IF EXISTS card_summaries;
    DROP TABLE IF EXISTS card_columns;
    DROP TABLE IF EXISTS card_movers;
    DROP TABLE IF EXISTS catalogue;
    CREATE TABLE cards ${CARDS};
    CREATE TABLE card_summaries (oracle_id TEXT PRIMARY KEY, summary TEXT NOT NULL);
    CREATE TABLE card_columns (path TEXT PRIMARY KEY, entries TEXT NOT NULL, codes BLOB NOT NULL);
    CREATE TABLE catalogue (facts TEXT NOT NULL)`);
}

/** Reads the stored facts. Returns nothing before a catalogue has been loaded. */
export function readCatalogueFacts(database: Database): CatalogueFacts | undefined {
  if (!database.get(`SELECT 1 FROM sqlite_schema WHERE name = 'catalogue'`)) return undefined;
  const row = database.get<{ facts: string }>('SELECT facts FROM catalogue');
  return row && (JSON.parse(row.facts) as CatalogueFacts);
}
