/*
 * Carries out card requests against the IndexedDB database through Dexie and reports back through
 * the callback given to the constructor. A request opens the connection if there is none yet, runs
 * one operation, sends the cards found in parts of limited size and closes with an end or a
 * failure. The page relies on that order, since it stops listening at the first answer that is not
 * a part.
 */
import { Dexie, type Table } from 'dexie';
import type { Card } from '../records';
import {
  type CardCacheAnswer,
  type CardCacheRequest,
  CARDS_PER_MESSAGE,
} from './card-cache-messages';
import {
  CARD_DATABASE_NAME,
  CARD_INDEXES,
  CARD_KEY,
  CARD_TABLE,
  indexName,
  LATEST_VERSION,
} from './card-schema';

/** Writes each step of a lookup to the console. */
const CARD_DB_DEBUG = false;

/** The worker's side of the card database. */
export class CardCacheServer {
  /**
   * Opened by the first request and kept for later ones. If connecting throws, this stays empty
   * and the next request tries again.
   */
  private database?: Dexie;

  constructor(private readonly answer: (message: CardCacheAnswer) => void) {}

  async handle(request: CardCacheRequest): Promise<void> {
    try {
      // The end goes out after run() has finished, and so after its parts. Errors become messages,
      // because a rejection here would not reach the caller on the page.
      this.answer({ type: 'end', written: await this.run(request) });
    } catch (error) {
      this.answer({ type: 'failure', message: String(error) });
    }
  }

  close(): void {
    this.database?.close();
  }

  private async run(request: CardCacheRequest): Promise<number> {
    const table = (this.database ??= connect()).table<Card, string>(CARD_TABLE);
    switch (request.operation) {
      case 'put':
        // Replaces a stored card that has the same key.
        await table.bulkPut(request.cards);
        return request.cards.length;
      case 'findById':
        await this.findById(table, request);
        break;
      case 'findNames':
        this.send(await readNames(table));
        break;
      case 'findOneById':
        // Without a match send() drops the undefined value, so the page gets an end with no part
        // before it.
        this.send([await table.where(request.property).equals(request.id).first()]);
        break;
      case 'findOneBySCN': {
        const { set_code, collector_number } = request;
        this.send([await table.get({ set_code, collector_number })]);
      }
    }
    // Lookups write nothing, so they add 0 to the page's count.
    return 0;
  }

  /** Answers as it reads, so that the page takes in one part while the next is on its way. */
  private async findById(
    table: Table<Card, string>,
    { ids, property, options }: Extract<CardCacheRequest, { operation: 'findById' }>,
  ): Promise<void> {
    trace('INPUT', property, options, ids.length);
    const conditions = Object.entries(options ?? {});
    // Without options this lets through the undefined entries that bulkGet() gives for unknown
    // ids; send() removes them.
    const matches = (card: Card | undefined) =>
      conditions.every(([field, value]) => card?.[field as keyof Card] === value);
    trace('CONFIGURE');
    for (let start = 0; start < ids.length; start += CARDS_PER_MESSAGE) {
      trace('QUERY');
      const run = ids.slice(start, start + CARDS_PER_MESSAGE);
      // bulkGet() keeps the order of the ids. The other branch follows the index and can find
      // several cards for one id.
      const found = await (property === CARD_KEY
        ? table.bulkGet(run)
        : table.where(property).anyOf(run).toArray());
      const kept = found.filter(matches);
      trace('RESULT', kept.length);
      this.send(kept);
    }
  }

  private send(found: (Card | undefined)[]): void {
    const cards = found.filter((card) => card !== undefined);
    // Splits again, since 500 values of a shared property may match 1200 cards, which go out as
    // 500, 500 and 200.
    for (let start = 0; start < cards.length; start += CARDS_PER_MESSAGE) {
      this.answer({ type: 'part', cards: cards.slice(start, start + CARDS_PER_MESSAGE) });
    }
  }
}

/** One card of each name, in the order of the names, without the fields that make a record large. */
async function readNames(table: Table<Card, string>): Promise<Card[]> {
  // Of several printings with one name, the last one read stays.
  const byName = new Map<string, Card>();
  await table
    .orderBy('name')
    .each(({ id, oracle_id, name }) => byName.set(name, { id, oracle_id, name }));
  return [...byName.values()];
}

function connect(): Dexie {
  try {
    const database = new Dexie(CARD_DATABASE_NAME, { cache: 'disabled' });
    // Dexie takes the first entry of this list as the primary key, so the key has to lead.
    const indexes = [CARD_KEY, ...CARD_INDEXES.map(indexName)].join();
    database.version(LATEST_VERSION).stores({ [CARD_TABLE]: indexes });
    database.on('ready', () => trace('READY'));
    // An open connection would hold up whoever drops or upgrades the database.
    database.on('versionchange', () => {
      database.close();
      // Keeps Dexie's own handler for this event from running as well.
      return false;
    });
    return database;
  } catch (error) {
    console.error('DB: +', 'Failed to init Card Database', error);
    // Thrown again so that handle() can answer the request with a failure.
    throw error;
  }
}

function trace(...words: unknown[]): void {
  if (CARD_DB_DEBUG) console.warn('DB: +', ...words);
}
