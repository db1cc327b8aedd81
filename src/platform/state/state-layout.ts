import { getOwn, setOwn } from '#util';
import { UI_STORE_PREFIX, type EntityTable } from './entity-state';
import { packTables, type UnpackedRows, unpackTables } from './pack-tables';

/*
 * A state is stored in pieces, so that a write puts down only what changed and two tabs that change
 * different things both keep theirs. Each key is the prefix and a path as a JSON list:
 *
 *   [store, field]                     a top-level field
 *   [store, "entities", id]            an entity
 *   ["UI/" store, "entities", id, f]   one field of a UI record: a tab that merely selects
 *                                      a card must not write its stale sync state over another's
 *   [store]                            the loaded marker
 *
 * A large table within a piece, such as a binder's entries, is packed (see `packTables`).
 */
export const STATE_KEY_PREFIX = 'state:';

export type Fields = Record<string, unknown>;

export interface SavedStore {
  state: Fields;
  loaded: boolean;
}

/** The writes that turn what is stored of `before` into `after`; undefined removes a key. */
export function changedPieces(
  name: string,
  before: SavedStore,
  after: SavedStore,
): [key: string, value: unknown][] {
  const pieces: [string, unknown][] = [];
  const entityDepth = name.startsWith(UI_STORE_PREFIX) ? 3 : 2;

  const compare = (path: string[], old: unknown, value: unknown): void => {
    const isSplit = !path.length || (path[0] === 'entities' && path.length < entityDepth);
    if (!isSplit || !isTable(value ?? old)) {
      pieces.push([keyOf(name, ...path), packTables(value)]);
      return;
    }
    const from = isTable(old) ? old : {};
    const to = isTable(value) ? value : {};
    for (const key of Object.keys(to)) {
      const previous = getOwn(from, key);
      if (!Object.is(previous, to[key])) compare([...path, key], previous, to[key]);
    }
    for (const key of Object.keys(from)) {
      if (!Object.hasOwn(to, key)) compare([...path, key], from[key], undefined);
    }
  };

  compare([], before.state, after.state);
  if (before.loaded !== after.loaded) pieces.push([keyOf(name), after.loaded]);
  return pieces;
}

/** Puts stored pieces together again, by store name. */
export function assemblePieces(pieces: Iterable<[string, unknown]>): Map<string, SavedStore> {
  const stores = new Map<string, SavedStore>();
  const known: UnpackedRows = new Map();
  for (const [key, value] of pieces) {
    const [name, ...path] = JSON.parse(key.slice(STATE_KEY_PREFIX.length)) as [string, ...string[]];
    const store = stores.get(name) ?? { state: {}, loaded: false };
    stores.set(name, store);
    const last = path.pop();
    if (last === undefined) store.loaded = value === true;
    else setOwn(path.reduce(tableAt, store.state), last, unpackTables(value, known));
  }
  return stores;
}

/**
 * Whether a storage lacks a piece that was saved elsewhere. An entity and its UI record belong
 * together, so the entity decides for both.
 */
export function lacksPiece(stored: ReadonlyMap<string, unknown>, key: string): boolean {
  const [name, ...path] = JSON.parse(key.slice(STATE_KEY_PREFIX.length)) as [string, ...string[]];
  const isOfEntity = path[0] === 'entities' && name.startsWith(UI_STORE_PREFIX);
  const entityKey = keyOf(name.slice(UI_STORE_PREFIX.length), ...path.slice(0, 2));
  return !stored.has(isOfEntity ? entityKey : key);
}

function tableAt(parent: Fields, key: string): Fields {
  const existing = getOwn(parent, key);
  if (isTable(existing)) return existing;
  const table: Fields = {};
  setOwn<unknown>(parent, key, table);
  return table;
}

function keyOf(...path: string[]): string {
  return STATE_KEY_PREFIX + JSON.stringify(path);
}

function isTable(value: unknown): value is EntityTable<unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
