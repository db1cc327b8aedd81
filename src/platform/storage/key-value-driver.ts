/** Values by key; a value of undefined removes its key. */
export type KeyValueChanges = ReadonlyMap<string, unknown>;

/** One place in which structured values can be kept. */
export interface KeyValueDriver {
  /** Undefined when there is no such key. */
  get(key: string): Promise<unknown>;
  keys(): Promise<string[]>;
  entries(prefix: string): Promise<[string, unknown][]>;
  /** Writes all of the changes or none. Writes take effect in the order of the calls. */
  write(changes: KeyValueChanges): Promise<void>;
  clear(): Promise<void>;
}
