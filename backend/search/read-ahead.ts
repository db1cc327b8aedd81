import { setTimeout as pause } from 'node:timers/promises';
import type { CardIndex } from './card-index';

/** What most searches look at, the likeliest first. */
const SEARCHED = `name card_faces.oracle_text card_faces.type_line colors color_identity
  card_faces.cmc oracle_id set_code rarity games lang layout oversized legalities`.split(/\s+/);
const SORTED = ['prices.tcgplayer.prices.market', 'released_at'];

/** The first requests after the start have the processor for themselves. */
const FIRST_PAUSE_MS = 1000;
const ENTRIES_PER_TURN = 2000;
/** Lets the requests that have come meanwhile go first. */
const PAUSE_MS = 5;

/**
 * Reads and folds the common columns in short turns, so that the first search after the start needn't
 * do it, and a request that comes meanwhile hardly waits.
 */
export async function readAhead(index: CardIndex): Promise<void> {
  await pause(FIRST_PAUSE_MS);
  for (const path of SEARCHED) {
    await pause(PAUSE_MS);
    const column = index.column(path);
    for (let code = 0; code < column.entries.length; code++) {
      if (code % ENTRIES_PER_TURN === 0) await pause(PAUSE_MS);
      column.foldedAt(code);
    }
  }
  for (const path of SORTED) {
    await pause(PAUSE_MS);
    index.column(path).rankAt(0);
  }
}
