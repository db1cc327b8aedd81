import type { Page } from '@playwright/test';
import { isDeepStrictEqual } from 'node:util';
import type { TestAccount } from '#backend/testing';
import type { Server } from '../../e2e/support/server';

/** What the user put in, as opposed to versions, dates, prices and verdicts. */
const CONTENT = [
  ...['name', 'description', 'notes', 'format', 'type', 'tags', 'private', 'inventoryEnabled'],
  ...['main', 'sb', 'command', 'maybe', 'cards'],
];

type Fields = Record<string, unknown>;

/** A deck or binder of the signed-in user, as the device holds it. */
export interface OwnRecord {
  /** Undefined while it waits to be deleted. */
  content?: Fields;
  /** The content without the edits that the user has not saved. */
  saved: Fields;
  state: string;
  /** Whether the record is complete at the back end, or on its way there without the user. */
  settles: boolean;
}

export type OwnRecords = Record<string, OwnRecord>;

/** The user's decks and binders on the device, by id. */
export async function readDevice(page: Page): Promise<OwnRecords> {
  const pieces = await page.evaluate(async () => {
    // Makes the application write what it would otherwise hold back for two seconds.
    dispatchEvent(new Event('pagehide'));
    await new Promise((resolve) => setTimeout(resolve, 30));
    const result = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    const database = await result(indexedDB.open('quivane'));
    const values = database.transaction('values').objectStore('values');
    const reads = ['decks', 'UI/decks', 'collection', 'UI/collection'].map(async (store) => {
      const start = `state:["${store}","entities",`;
      const range = IDBKeyRange.bound(start, `${start}~`);
      const [keys, found] = [
        result(values.getAllKeys(range)),
        result<unknown[]>(values.getAll(range)),
      ];
      const all = await found;
      return (await keys).map((key, index): [string, unknown] => [String(key), all[index]]);
    });
    database.close();
    return (await Promise.all(reads)).flat();
  });
  const records: Record<string, Fields> = {};
  const states: Record<string, Fields> = {};
  for (const [key, value] of pieces) {
    const [, , id, field] = JSON.parse(key.slice('state:'.length)) as string[];
    if (field) states[id!] = { ...states[id!], [field]: value };
    else records[id!] = value as Fields;
  }
  const own = Object.entries(records).flatMap(([id, record]): [string, OwnRecord][] => {
    const { syncState: state, head } = (states[id] ?? {}) as { syncState?: string; head?: Fields };
    if (!state || state === 'DISABLED') return [];
    const content = state === 'DELETING' ? undefined : contentOf(record);
    // A conflict waits for the user, and so does a saved edit that has an unsaved one above it.
    const settles = state === 'SYNCED' || (state !== 'OBSOLETE' && !head);
    return [[id, { content, saved: contentOf(head ?? record), state, settles }]];
  });
  return Object.fromEntries(own);
}

/** A line for each record whose content differs. */
export function changesBetween(before: OwnRecords, after: OwnRecords): string[] {
  return Object.keys({ ...before, ...after }).flatMap((id) => {
    const [from, to] = [before[id]?.content, after[id]?.content];
    return isDeepStrictEqual(from, to) ? [] : `${id} ${describeChange(from, to)}`;
  });
}

/** How the back end's records differ from what the user has saved on the device. */
export async function differencesFromServer(
  server: Server,
  { user, token }: TestAccount,
  device: OwnRecords,
): Promise<string[]> {
  const listings = ['decks', 'binders'].map((kind) =>
    server.request<{ docs: (Fields & { id: string })[] }>(
      `GET /api/users/${user.id}/${kind}?limit=1000`,
      { token },
    ),
  );
  const docs = (await Promise.all(listings)).flatMap(({ body }) => body.docs);
  const stored = new Map(docs.map((doc) => [doc.id, contentOf(doc)]));
  return [...new Set([...stored.keys(), ...Object.keys(device)])].flatMap((id) => {
    const [here, there] = [device[id], stored.get(id)];
    if (here?.settles === false || isDeepStrictEqual(here?.saved, there)) return [];
    return `${id} (${here?.state}) differs at the back end: ${describeChange(here?.saved, there)}`;
  });
}

export function hasUnsent(records: OwnRecords): boolean {
  return Object.values(records).some(({ state, settles }) => settles && state !== 'SYNCED');
}

function describeChange(from: Fields | undefined, to: Fields | undefined): string {
  if (!from || !to) return `${JSON.stringify((from ?? to)?.['name'])} ${from ? 'went' : 'came'}`;
  const fields = CONTENT.filter((field) => !isDeepStrictEqual(from[field], to[field]));
  const lines = fields.map((field) => {
    const [old, now] = [from[field], to[field]].map((value) => JSON.stringify(value));
    const at = [...old!].findIndex((sign, index) => sign !== now![index]);
    const around = (text = '') => text.slice(Math.max(0, at - 120), at + 120);
    return `\n    ${field} from …${around(old)}…\n      to …${around(now)}…`;
  });
  return lines.join('');
}

function contentOf(record: Fields): Fields {
  const copy = JSON.parse(JSON.stringify(record)) as Fields;
  const valueOf = (field: string) => (isDeepStrictEqual(copy[field], []) ? null : copy[field]);
  const content = Object.fromEntries(CONTENT.map((field) => [field, valueOf(field) ?? null]));
  return { ...content, cards: withoutCardIds(content['cards']) };
}

/** A binder's entries are filed under their card's ids, which some of them repeat. */
function withoutCardIds(cards: unknown): unknown {
  const isRepeated = (key: string) => key === 'id' || key === 'oracle_id';
  return JSON.parse(JSON.stringify(cards, (key, value) => (isRepeated(key) ? undefined : value)));
}
