import { type Card, noteOracleIds } from '../records';

interface Entry {
  card: Card;
  accessed: number;
}

export function coordinateKey(place: Pick<Card, 'set_code' | 'collector_number'>): string {
  return `${place.set_code}_${place.collector_number}`;
}

/** Cards already seen in this run, by printing, by game card and by set and number. */
export class CardMemory {
  // The time of use stands beside the card, since cards are shared and never changed in place.
  private readonly entries = new Map<string, Entry>();

  get(key: string): Card | undefined {
    return this.entries.get(key)?.card;
  }

  put(cards: readonly Card[]): void {
    const accessed = Date.now();
    for (const card of cards) {
      noteOracleIds(card);
      const entry = { card, accessed };
      this.entries.set(card.id, entry).set(card.oracle_id, entry).set(coordinateKey(card), entry);
    }
  }

  touch(cards: readonly Card[]): void {
    const now = Date.now();
    for (const { id } of cards) {
      const entry = this.entries.get(id);
      if (entry) entry.accessed = now;
    }
  }

  /** Keeps the cards used last, as many as have at most `keys` keys together. */
  keepLatest(keys: number): void {
    const byUse = [...this.entries.values()].sort((a, b) => b.accessed - a.accessed);
    const dropped = new Set(byUse.slice(keys).map(({ card }) => card));
    this.forget((card) => dropped.has(card));
  }

  forget(test: (card: Card) => boolean): void {
    for (const [key, { card }] of this.entries) if (test(card)) this.entries.delete(key);
  }
}
