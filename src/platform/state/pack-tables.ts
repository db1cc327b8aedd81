import { setOwn } from '#util';

/*
 * The browser copies whatever goes to the disk or to another tab object by object, on the page's
 * thread, which for a binder of 20,000 entries is a long task after every edit. A text is copied in
 * one go. So a large table travels as one text with a line of JSON for each row, and since states
 * are never changed in place, only the lines of new rows have to be made:
 *
 *   { a: { n: 1 }, b: … }   becomes   { $packedTable: '["a",{"n":1}]\n["b",…]' }
 */
const PACKED = '$packedTable';
const MIN_ROWS = 1000;
/** Enough to reach `head.cards` in a binder's UI record. */
const MAX_DEPTH = 2;
/** Marks the texts that stand for what JSON lacks: "~" is undefined, "~d0" a date, "~~" is "~". */
const TAG = '~';

type Table = Record<string, unknown>;

/** The rows that have been unpacked, with their keys, by line. */
export type UnpackedRows = Map<string, [key: string, row: unknown]>;

const LINES = new WeakMap<object, { key: string; line: string }>();
/** Undefined for a table that can't be packed. */
const PACKS = new WeakMap<Table, Table | undefined>();

/** The value with its large tables packed. No part of it may ever be changed in place. */
export function packTables(value: unknown, depth = MAX_DEPTH): unknown {
  if (!isTable(value)) return value;
  if (!PACKS.has(value)) {
    const keys = Object.keys(value);
    // A table that only looks packed is packed too, so that it comes back as it is.
    if (keys.length < MIN_ROWS && !isPacked(value)) {
      return depth ? mapFields(value, (field) => packTables(field, depth - 1)) : value;
    }
    PACKS.set(value, pack(value, keys));
  }
  return PACKS.get(value) ?? value;
}

/**
 * Undoes `packTables`, and leaves a value that was never packed as it is. Calls with the same
 * `known` share their equal rows, as a binder does with its head.
 */
export function unpackTables(value: unknown, known: UnpackedRows, depth = MAX_DEPTH): unknown {
  if (!isTable(value)) return value;
  if (!isPacked(value)) {
    return depth ? mapFields(value, (field) => unpackTables(field, known, depth - 1)) : value;
  }
  const table: Table = {};
  for (const line of value[PACKED].split('\n')) {
    const [key, row] = known.get(line) ?? readLine(line, known);
    setOwn(table, key, row);
  }
  PACKS.set(table, value);
  return table;
}

function pack(table: Table, keys: string[]): Table | undefined {
  try {
    return { [PACKED]: keys.map((key) => lineOf(key, table[key])).join('\n') };
  } catch {
    // It holds a Map, say, or itself. The browser's own copy is slower, but can do that.
    return undefined;
  }
}

function lineOf(key: string, row: unknown): string {
  const kept = isObject(row) ? LINES.get(row) : undefined;
  if (kept?.key === key) return kept.line;
  const line = ['[', JSON.stringify(key), ',', toJson(row), ']'].join('');
  if (isObject(row)) LINES.set(row, { key, line });
  return line;
}

function readLine(line: string, known: UnpackedRows): [string, unknown] {
  const [key, parsed] = JSON.parse(line) as [string, unknown];
  const row = line.includes(`"${TAG}`) ? revive(parsed) : parsed;
  if (isObject(row)) LINES.set(row, { key, line });
  known.set(line, [key, row]);
  return [key, row];
}

function toJson(value: unknown): string {
  if (typeof value === 'string') return JSON.stringify(value.startsWith(TAG) ? TAG + value : value);
  if (value === null || typeof value === 'boolean' || Number.isFinite(value)) return String(value);
  if (value === undefined) return `"${TAG}"`;
  if (value instanceof Date) return `"${TAG}d${value.getTime()}"`;
  if (Array.isArray(value)) return `[${Array.from(value, toJson).join()}]`;
  if (!isTable(value)) throw new Error('A packed table cannot hold this value.');
  const fields = Object.keys(value).map((key) => `${JSON.stringify(key)}:${toJson(value[key])}`);
  return `{${fields.join()}}`;
}

/** Changes what was just parsed in place. */
function revive(value: unknown): unknown {
  if (isObject(value)) {
    for (const [key, field] of Object.entries(value)) setOwn(value as Table, key, revive(field));
  }
  if (typeof value !== 'string' || !value.startsWith(TAG)) return value;
  if (value === TAG) return undefined;
  return value[1] === TAG ? value.slice(1) : new Date(Number(value.slice(2)));
}

/** Gives the table itself if no field changes. */
function mapFields(table: Table, change: (field: unknown) => unknown): Table {
  let result = table;
  for (const key of Object.keys(table)) {
    const changed = change(table[key]);
    if (!Object.is(changed, table[key])) result = { ...result, [key]: changed };
  }
  return result;
}

function isPacked(table: Table): table is { [PACKED]: string } {
  return typeof table[PACKED] === 'string';
}

function isTable(value: unknown): value is Table {
  return isObject(value) && (Object.getPrototypeOf(value) ?? Object.prototype) === Object.prototype;
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
