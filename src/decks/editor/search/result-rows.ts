import { type Card, presentIdOf, presentOracleId } from '#cards/core';
import type { DeckCard } from '#decks/core';
import { getOwn, type Nil, Uuids } from '#util';
import type { RowCard } from '../controller/zone-card';

interface Made {
  record: Card;
  entry: DeckCard | undefined;
  row: RowCard;
}

/**
 * Joins the results of one query with the entries of a zone. A card that is added takes its row's
 * `refId` along, and a row that hasn't changed keeps its identity, so that "+" rebuilds nothing.
 */
export class ResultRows {
  /** By printing id, the `refId` of the row that a card has while the zone doesn't hold it. */
  private readonly refIds = new Map<string, string>();
  private made = new Map<string, Made>();

  /** With `unique`, a result stands for all printings of its card. */
  join(
    cards: readonly Card[],
    entries: readonly DeckCard[],
    { unique, records }: { unique: boolean; records: Record<string, Card> | Nil },
  ): RowCard[] {
    const held = Map.groupBy(entries, ({ id, oracle_id }) =>
      unique ? presentOracleId(oracle_id) : presentIdOf(getOwn(records, id) ?? { id }),
    );
    const taken = new Set(entries.map(({ refId }) => refId));
    const made = new Map<string, Made>();

    const add = (record: Card, refId: string, entry?: DeckCard) => {
      const last = this.made.get(refId);
      if (last?.record === record && last.entry === entry) return void made.set(refId, last);
      const row = Object.assign({}, record, { quantity: 0 }, entry, { refId });
      made.set(refId, { record, entry, row });
    };

    for (const card of cards) {
      const own = held.get(unique ? presentOracleId(card.oracle_id) : presentIdOf(card));
      if (!own) {
        const known = this.refIds.get(card.id);
        const refId = known && !taken.has(known) && !made.has(known) ? known : Uuids.generateUUID();
        this.refIds.set(card.id, refId);
        add(card, refId);
      }
      for (const entry of own ?? []) {
        const refId = entry.refId ?? entry.id;
        // The row then outlasts the removal of its entry too.
        this.refIds.set(card.id, refId);
        add(entry.id === card.id ? card : (getOwn(records, entry.id) ?? card), refId, entry);
      }
    }

    this.made = made;
    return Array.from(made.values(), ({ row }) => row);
  }
}
