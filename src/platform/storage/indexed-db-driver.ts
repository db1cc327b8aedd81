import { abortWhenKept } from './end-when-kept';
import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';

const TABLE = 'values';

/** Keeps values in an indexed database of one table. */
export class IndexedDbDriver implements KeyValueDriver {
  private database?: IDBDatabase;
  private connecting?: Promise<IDBDatabase>;

  private constructor(private readonly name: string) {}

  static async open(name: string): Promise<IndexedDbDriver> {
    const driver = new IndexedDbDriver(name);
    await driver.connect();
    return driver;
  }

  async get(key: string): Promise<unknown> {
    try {
      return (await this.transact('readonly', (table) => table.get(key))).result;
    } catch (error) {
      if (!isLostFile(error)) throw error;
      return undefined;
    }
  }

  async keys(): Promise<string[]> {
    return (await this.transact('readonly', (table) => table.getAllKeys())).result.map(String);
  }

  async entries(prefix: string): Promise<[string, unknown][]> {
    const range = IDBKeyRange.bound(prefix, prefix + '\uffff');
    try {
      const { keys, values } = await this.transact('readonly', (table) => ({
        keys: table.getAllKeys(range),
        values: table.getAll(range),
      }));
      const found: unknown[] = values.result;
      return keys.result.map((key, index) => [String(key), found[index]]);
    } catch (error) {
      if (!isLostFile(error)) throw error;
      return this.readableEntries(range);
    }
  }

  write(changes: KeyValueChanges): Promise<void> {
    return this.transact('readwrite', (table) => {
      for (const [key, value] of changes) {
        if (value === undefined) table.delete(key);
        else put(table, key, value);
      }
    });
  }

  async clear(): Promise<void> {
    await this.transact('readwrite', (table) => table.clear());
  }

  /** One by one, since a lost value fails every read that it is part of. */
  private async readableEntries(range: IDBKeyRange): Promise<[string, unknown][]> {
    const keys = (await this.transact('readonly', (table) => table.getAllKeys(range))).result;
    const reads = keys.map(async (key) => [String(key), await this.get(String(key))] as const);
    return (await Promise.all(reads)).flatMap(([key, value]) =>
      value === undefined ? [] : [[key, value]],
    );
  }

  /**
   * Runs a transaction. While connected it starts at once, so that a closing page still gets its
   * write.
   */
  private async transact<T>(
    mode: IDBTransactionMode,
    work: (table: IDBObjectStore) => T,
  ): Promise<T> {
    const transaction = this.begin(mode) ?? (await this.connect()).transaction(TABLE, mode);
    return new Promise((resolve, reject) => {
      transaction.onabort = () => reject(transaction.error ?? new Error('The storage gave up.'));
      try {
        const result = work(transaction.objectStore(TABLE));
        transaction.oncomplete = () => resolve(result);
        // Not a read: Chromium may then report it complete while a large value is still on its way.
        if (mode === 'readwrite') transaction.commit();
        else abortWhenKept(transaction);
      } catch (error) {
        transaction.abort();
        throw error;
      }
    });
  }

  private begin(mode: IDBTransactionMode): IDBTransaction | undefined {
    try {
      return this.database?.transaction(TABLE, mode);
    } catch {
      // Phones close the connections of pages in the background.
      return (this.database = undefined);
    }
  }

  private connect(): Promise<IDBDatabase> {
    return (this.connecting ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(this.name, 1);
      request.onupgradeneeded = () =>
        abortWhenKept(request.result.createObjectStore(TABLE).transaction);
      request.onerror = () => reject(request.error);
      request.onsuccess = () => resolve(request.result);
    })
      .then((database) => {
        database.onversionchange = () => database.close();
        return (this.database = database);
      })
      .finally(() => (this.connecting = undefined)));
  }
}

/**
 * Browsers keep large values in files of their own, and lose one now and then, as in a crash. Such a
 * value counts as never stored.
 */
function isLostFile(error: unknown): boolean {
  return (error as Error | null)?.name === 'NotReadableError';
}

function put(table: IDBObjectStore, key: string, value: unknown): void {
  try {
    table.put(value, key);
  } catch (error) {
    if ((error as Error).name !== 'DataCloneError') throw error;
    // One stray function in a record must not keep it, and all written with it, from being saved.
    table.put(JSON.parse(JSON.stringify(value)), key);
  }
}
