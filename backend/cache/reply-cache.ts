import { HttpError } from '../http/http-error';

/** Gives the value kept under a key, and makes it first if there is none. */
export type CacheGroup<Value> = (key: string, make: () => Value) => Value;

/**
 * Keeps replies that depend only on the catalogue, in groups that an administrator can drop.
 * Nothing expires, so a group's keys must be few: never use a request's own text as one.
 */
export class ReplyCache {
  private readonly groups = new Map<string, Map<string, unknown>>();

  /** Declares a group. The admin tools send names in lower case. */
  group<Value>(name: Lowercase<string>): CacheGroup<Value> {
    const entries = new Map<string, Value>();
    this.groups.set(name, entries);
    return (key, make) => {
      if (!entries.has(key)) entries.set(key, make());
      return entries.get(key) as Value;
    };
  }

  /** Declares a group that holds one reply. */
  single<Value>(name: Lowercase<string>, make: () => Value): () => Value {
    const group = this.group<Value>(name);
    return () => group('all', make);
  }

  /** The keys that each group holds now. */
  index(): Record<string, string[]> {
    return Object.fromEntries([...this.groups].map(([name, held]) => [name, [...held.keys()]]));
  }

  /** Refuses with 404 when there is no such group. */
  clear(name: string): void {
    const entries = this.groups.get(name);
    if (!entries) throw new HttpError(404, 'There is no such cache group.');
    entries.clear();
  }

  clearAll(): void {
    for (const entries of this.groups.values()) entries.clear();
  }
}
