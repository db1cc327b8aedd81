export interface Entity {
  id: string;
}

export type EntityTable<E> = Readonly<Record<string, E>>;

export interface EntityState<E> {
  entities: EntityTable<E>;
  ids: readonly string[];
  /** The entity that the user is looking at. */
  active: string | null;
  loading: boolean;
}

/** The interface store of an entity store carries its name behind this prefix. */
export const UI_STORE_PREFIX = 'UI/';

/** Looks an id up among the table's own keys, so that "constructor" is an id like any other. */
export function entityIn<E>(table: EntityTable<E>, id: string | null | undefined): E | undefined {
  return id != null && Object.hasOwn(table, id) ? table[id] : undefined;
}

/** Sets an own key of a table under construction, even when the key is "__proto__". */
export function putEntity<E>(table: Record<string, E>, id: string, value: E): void {
  if (id !== '__proto__') table[id] = value;
  else {
    const open = { enumerable: true, writable: true, configurable: true };
    Object.defineProperty(table, id, { value, ...open });
  }
}
