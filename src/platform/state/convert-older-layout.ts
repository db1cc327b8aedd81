import type { KeyValueStorage } from '../storage';
import { changedPieces, type Fields } from './state-layout';

/** Earlier versions kept a list of store names, or one record of all states, under this key. */
export const OLDER_MAIN_KEY = 'QuivaneStores';
const OLDER_STORE_PREFIX = 'store_';
const LOADED_MARKERS = '$cache';

/** Rewrites what an earlier version saved in today's layout. The old keys go in the same write. */
export async function convertOlderLayout(storage: KeyValueStorage): Promise<void> {
  const main = await storage.get<string[] | Record<string, Fields | null>>(OLDER_MAIN_KEY);
  if (!main) return;

  const changes = new Map<string, unknown>([[OLDER_MAIN_KEY, undefined]]);
  const states = new Map(Array.isArray(main) ? [] : Object.entries(main));
  for (const name of Array.isArray(main) ? main : []) {
    states.set(name, await storage.get<Fields>(OLDER_STORE_PREFIX + name));
    changes.set(OLDER_STORE_PREFIX + name, undefined);
  }

  const markers = states.get(LOADED_MARKERS);
  for (const [name, state] of states) {
    if (!state || name === LOADED_MARKERS) continue;
    const saved = { state, loaded: markers?.[name] === true };
    for (const piece of changedPieces(name, { state: {}, loaded: false }, saved)) {
      changes.set(...piece);
    }
  }
  // After a failure the storage has reported it, still answers with these values and tries again.
  await storage.write(changes).catch(() => undefined);
}
