import type { Database } from '../database';
import { sampleCards } from '../sample';
import { fold } from '../search/fold';
import type { FullCard } from './full-card';
import { toCard } from './to-card';

/** A printing that the loaded file lacks, in its present form. */
export interface FormerCard {
  card: FullCard;
  /** The oracle id of the same card in the loaded file; absent if that lacks the card. */
  loadedAs?: string;
}

const placeOf = ({ set_code, collector_number }: FullCard) => `${set_code}/${collector_number}`;

/** The keys by which a printing is found again, once its id is gone. */
export function keysOf(card: FullCard): string[] {
  return [placeOf(card), card.oracle_id, fold(card.name)];
}

/** Lists made with the sample keep their cards, even if other files have been loaded since. */
export function keepSample(database: Database): void {
  const insert = 'INSERT OR IGNORE INTO former_cards VALUES (NULL, ?, ?, ?)';
  for (const card of sampleCards().map(toCard)) {
    if (card) database.run(insert, card.id, card.oracle_id, JSON.stringify(card));
  }
}

/**
 * The printings that decks and binders may name although the loaded file lacks them: the source
 * drops and merges some, and the sample's ids are its own. Each keeps its ids. The rest is that of
 * the printing with its set and number or, for a card of the sample, that of the real card. Without
 * one it stays as it was last known.
 *
 * @param loaded the keys of the loaded printings with their rows, those first that stand for a card
 */
export function* formerCards(
  database: Database,
  loaded: Iterable<[keys: string[], row: number]>,
): Generator<FormerCard> {
  const former = database.all<{ row: number }>('SELECT row FROM former_cards');
  if (!former.length) return;
  const rows = new Map<string, number>();
  for (const [keys, row] of loaded) {
    for (const key of keys) if (!rows.has(key)) rows.set(key, row);
  }
  const read = (table: 'cards' | 'former_cards', row: number | undefined) => {
    const sql = `SELECT record FROM ${table} WHERE row = ?`;
    const stored = row === undefined ? undefined : database.get<{ record: string }>(sql, row);
    return stored && (JSON.parse(stored.record) as FullCard);
  };
  const sampleSets = new Set(sampleCards().map(({ set }) => set));

  for (const { row } of former) {
    const card = read('former_cards', row) as FullCard;
    const { id, oracle_id } = card;
    const isSample = sampleSets.has(card.set_code);
    const found = read('cards', rows.get(isSample ? fold(card.name) : placeOf(card)));
    // The source may have given the number to another card.
    const successor = found?.name === card.name ? found : undefined;
    const loadedAs = rows.has(oracle_id) ? oracle_id : successor?.oracle_id;
    if (successor) {
      yield { card: { ...successor, id, oracle_id }, loadedAs };
    } else {
      const legalities = read('cards', rows.get(oracle_id))?.legalities ?? card.legalities;
      const prices = isSample ? {} : card.prices;
      yield { card: { ...card, legalities, prices }, loadedAs };
    }
  }
}
