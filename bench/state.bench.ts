/*
 * Times two operations on a store of 500 decks: changing one deck while 100 are watched, and
 * saving one changed deck. The references do similar work by plainer means, with a copied table
 * and with a write of the whole record. Both parts change the same deck through `raise`, but each
 * fills a store of its own. IndexedDB is replaced by an implementation in memory, so the times for
 * saving include no disk access.
 */
import '@angular/compiler';
import 'fake-indexeddb/auto';
import {
  EntityQuery,
  EntityStore,
  IndexedDbDriver,
  KeyValueStorage,
  StorePersistence,
  StoreRegistry,
} from '#platform';
import { faster, measure, within, type Row } from './harness';

// The storage listens there for the end of the page.
Object.assign(globalThis, { window: new EventTarget() });

interface Deck {
  id: string;
  version: number;
  main: { id: string; refId: string; quantity: number }[];
}

const uuid = () => crypto.randomUUID();
const decks: Deck[] = Array.from({ length: 500 }, () => ({
  id: uuid(),
  version: 0,
  main: Array.from({ length: 60 }, () => ({ id: uuid(), refId: uuid(), quantity: 1 })),
}));
const watchedIds = decks.slice(0, 100).map(({ id }) => id);
/**
 * Taken from the watched ids, so that the change concerns one watched deck while the other 99 stay
 * as they are.
 */
const changedId = watchedIds[50] ?? '';
/**
 * Gives only the field that changes, for the caller to merge. The version rises with each call, so
 * no update leaves the deck as it was.
 */
const raise = ({ version }: Deck) => ({ version: version + 1 });

function createStore(registry = new StoreRegistry()): EntityStore<Deck> {
  const store = new EntityStore<Deck>({}, { name: 'decks', registry });
  store.set(decks);
  return store;
}

async function change(): Promise<Row> {
  const store = createStore();
  const query = new EntityQuery(store);
  for (const id of watchedIds) query.selectEntity(id).subscribe();

  let table = Object.fromEntries(decks.map((deck) => [deck.id, deck]));
  // The selectors read the variable `table` when they are called, so they see the new object that
  // `plain` assigns rather than the first one.
  const selectors = watchedIds.map((id) => () => table[id]);
  const plain = () => {
    const deck = table[changedId] as Deck;
    table = { ...table, [changedId]: { ...deck, ...raise(deck) } };
    return selectors.map((select) => select());
  };
  return within(1.2, {
    work: 'change one of 500 entities, 100 of them watched',
    ours: await measure(() => store.update(changedId, raise), { calls: 500 }),
    reference: await measure(plain, { calls: 500 }),
    against: 'copy the table, call 100 selectors',
  });
}

async function persist(): Promise<Row> {
  const registry = new StoreRegistry();
  const storage = new KeyValueStorage(() => IndexedDbDriver.open('bench'), console.error);
  const persistence = new StorePersistence(registry, storage, {
    include: () => true,
    quietPeriod: 2000,
    longestWait: 10_000,
  });
  await persistence.start();
  const store = createStore(registry);
  // Writes out the freshly filled store before anything is measured. Otherwise the first timed
  // flush could carry all 500 decks instead of the one that changed.
  await persistence.flush();

  // The update is part of both timed functions, so the two differ only in how they write.
  const afterChange = (write: () => Promise<void>) => () => {
    store.update(changedId, raise);
    return write();
  };
  const ours = await measure(afterChange(() => persistence.flush()));
  // The reference goes on changing the same store, and a persistence that still ran could add
  // writes of its own to that measurement.
  persistence.stop();
  return faster(20, {
    work: 'persist one changed deck among 500',
    ours,
    reference: await measure(afterChange(() => storage.set('all', { decks: store.getValue() }))),
    against: 'write the whole record',
  });
}

export default async (): Promise<Row[]> => [await change(), await persist()];
