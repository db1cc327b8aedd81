import { Service } from '@angular/core';
import { abortWhenKept } from '#platform';
import {
  CARD_DATABASE_NAME,
  CARD_INDEXES,
  CARD_KEY,
  CARD_TABLE,
  indexName,
  LATEST_VERSION,
} from './card-schema';

/** Dexie, which the workers use, counts versions in tens. */
const NATIVE_VERSION = LATEST_VERSION * 10;

/**
 * The page's handle on the card database. The page only creates and drops it, for which the
 * browser's own interface is enough; the workers read and write.
 */
@Service()
export class CardDatabase {
  private opening?: Promise<void>;
  private hasFailed = false;

  /** Creates the database if there is none. It never fails: see `failed`. */
  ready(): Promise<void> {
    return (this.opening ??= create().catch((error: unknown) => {
      this.hasFailed = true;
      console.error('DB: +', 'Failed to open card database', error);
    }));
  }

  failed(): boolean {
    return this.hasFailed;
  }

  async drop(): Promise<void> {
    await this.opening;
    this.opening = undefined;
    this.hasFailed = false;
    await outcomeOf(indexedDB.deleteDatabase(CARD_DATABASE_NAME));
  }
}

async function create(): Promise<void> {
  const request = indexedDB.open(CARD_DATABASE_NAME, NATIVE_VERSION);
  request.onupgradeneeded = () => {
    const table = request.result.createObjectStore(CARD_TABLE, { keyPath: CARD_KEY });
    for (const fields of CARD_INDEXES) {
      table.createIndex(indexName(fields), fields.length > 1 ? fields : fields.join());
    }
    abortWhenKept(table.transaction);
  };
  (await outcomeOf(request)).close();
}

function outcomeOf(request: IDBOpenDBRequest): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
