import { setOwn } from '#util';

/*
 * The browser copies whatever goes to the disk or to another tab object by object, on the page's
 * thread, which for a binder of 20,000 entries is a long task after every edit. A text is copied in
 * one go. So a large table travels as JSON texts of some hundred rows each, and since states are
 * never changed in place, only the texts with new rows have to be made:
 *
 *   { a: { n: 1 }, b: … }   becomes   { $packedTable: [{ json: '[["a",{"n":1}],["b",…]]' }, …] }
 */
const PACKED = '$packedTable';
const MIN_ROWS = 1000;
const ROWS_PER_PART = 200;
/** Enough to reach `head.cards` in a binder's UI record. */
const MAX_DEPTH = 2;
/** Marks the texts that stand for what JSON lacks: "~" is undefined, "~d0" a date, "~~" is "~". */
const TAG = '~';

type Table = Record<string, unknown>;

type Row = [key: string, value: unknown];

/** An object, which the browser copies only once where several tables of one message hold it. */
interface Part {
  json: string;
}

/** The rows that have been unpacked, by their JSON text. */
export type UnpackedRows = Map<string, Row[]>;

/** By the value of their first row. */
const PARTS = new WeakMap<object, { rows: Row[]; part: Part }>();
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
  for (const part of value[PACKED]) {
    for (const [key, row] of known.get(part.json) ?? readPart(part, known)) setOwn(table, key, row);
  }
  PACKS.set(table, value);
  return table;
}

function pack(table: Table, keys: string[]): Table | undefined {
  try {
    return { [PACKED]: partsOf(table, keys) };
  } catch {
    // It holds a Map, say, or itself. The browser's own copy is slower, but can do that.
    return undefined;
  }
}

function partsOf(table: Table, keys: string[]): Part[] {
  const parts: Part[] = [];
  const loose: Row[] = [];
  const packLoose = () => {
    const rows = loose.splice(0);
    if (rows.length) parts.push(remember(rows, { json: toJson(rows) }));
  };
  for (let at = 0; at < keys.length;) {
    const key = keys[at] as string;
    const kept = PARTS.get(table[key] as object);
    if (kept?.rows.every(([key, value], step) => keys[at + step] === key && table[key] === value)) {
      packLoose();
      parts.push(kept.part);
      at += kept.rows.length;
    } else {
      if (loose.push([key, table[key]]) === ROWS_PER_PART) packLoose();
      at++;
    }
  }
  packLoose();
  return parts;
}

function readPart(part: Part, known: UnpackedRows): Row[] {
  const rows = JSON.parse(part.json) as Row[];
  if (part.json.includes(`"${TAG}`)) revive(rows);
  known.set(part.json, rows);
  remember(rows, part);
  return rows;
}

/** A short part is not kept, or rows that are added one by one would each stay a part. */
function remember(rows: Row[], part: Part): Part {
  const first = rows[0]?.[1];
  if (isObject(first) && rows.length >= ROWS_PER_PART / 2) PARTS.set(first, { rows, part });
  return part;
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

function isPacked(table: Table): table is { [PACKED]: Part[] } {
  return Array.isArray(table[PACKED]);
}

function isTable(value: unknown): value is Table {
  return isObject(value) && (Object.getPrototypeOf(value) ?? Object.prototype) === Object.prototype;
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
