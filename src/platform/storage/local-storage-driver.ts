/*
 * Maps each key to one local storage entry under the prefix of its storage, so that several
 * storages share the area without seeing each other's keys. Reads go through `readableStorage` and
 * find nothing where access throws, while writes use `localStorage` directly and fail. No method
 * awaits anything, so the work is done by the time the promise is returned, as a journal's driver
 * must have it.
 */
import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';

const DATE_TAG = '$date';

/**
 * Keeps values as JSON texts in local storage, for browsers without an indexed database. Where that
 * is forbidden as well it holds nothing, and every write fails.
 */
export class LocalStorageDriver implements KeyValueDriver {
  private readonly prefix: string;

  constructor(name: string) {
    // The slash keeps the keys of "spec" apart from those of "spec-other".
    this.prefix = `${name}/`;
  }

  async get(key: string): Promise<unknown> {
    return this.read(key);
  }

  async keys(): Promise<string[]> {
    return this.ownKeys();
  }

  async entries(prefix: string): Promise<[string, unknown][]> {
    return this.ownKeys()
      .filter((key) => key.startsWith(prefix))
      .map((key) => [key, this.read(key)]);
  }

  async write(changes: KeyValueChanges): Promise<void> {
    const undo: [string, string | null][] = [];
    try {
      for (const [key, value] of changes) {
        const previous = localStorage.getItem(this.prefix + key);
        this.setText(key, value === undefined ? null : JSON.stringify(value, tagDates));
        // Only after success: a text that was refused has left the old one in place.
        undo.push([key, previous]);
      }
    } catch (error) {
      // Backwards, so that each old text finds the room that it had.
      for (const [key, text] of undo.reverse()) this.setText(key, text);
      throw error;
    }
  }

  async clear(): Promise<void> {
    // `ownKeys` has finished its list before the first removal, which would shift the indexes it
    // counts by.
    for (const key of this.ownKeys()) this.setText(key, null);
  }

  private ownKeys(): string[] {
    const storage = readableStorage();
    return Array.from({ length: storage?.length ?? 0 }, (_, index) => storage?.key(index) ?? '')
      .filter((key) => key.startsWith(this.prefix))
      .map((key) => key.slice(this.prefix.length));
  }

  private read(key: string): unknown {
    const text = readableStorage()?.getItem(this.prefix + key) ?? null;
    return text === null ? undefined : JSON.parse(text, reviveDates);
  }

  private setText(key: string, text: string | null): void {
    if (text === null) localStorage.removeItem(this.prefix + key);
    else localStorage.setItem(this.prefix + key, text);
  }
}

export function readableStorage(): Storage | undefined {
  try {
    return localStorage;
  } catch {
    return undefined;
  }
}

/**
 * `toJSON` has already turned a date into text when `value` arrives, so the original is looked up
 * on `this`, which an arrow function would not have.
 */
function tagDates(this: Record<string, unknown>, key: string, value: unknown): unknown {
  return this[key] instanceof Date ? { [DATE_TAG]: value } : value;
}

function reviveDates(_key: string, value: unknown): unknown {
  const isTagged = typeof value === 'object' && value !== null && DATE_TAG in value;
  return isTagged ? new Date(String(value[DATE_TAG])) : value;
}
