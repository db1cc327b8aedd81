/** One bit for each deck of a pool; the bit is set where the deck plays the card. */
export type DeckBits = Uint32Array;

const NO_DECKS: DeckBits = new Uint32Array(0);

/**
 * Which cards a pool of decks plays. A table of all pairs would grow with the square of the deck
 * size, so each card keeps a bit set of its decks, and a pair is counted by intersecting two.
 */
export class PlayCounts {
  private readonly slots = new Map<string, number>();
  private readonly freeSlots: number[] = [];
  private readonly cardsBySlot = new Map<number, ReadonlySet<string>>();
  private readonly bitsByCard = new Map<string, DeckBits>();

  get size(): number {
    return this.slots.size;
  }

  /** The oracle ids of each deck. */
  decks(): Iterable<ReadonlySet<string>> {
    return this.cardsBySlot.values();
  }

  decksWith(oracleId: string): DeckBits {
    return this.bitsByCard.get(oracleId) ?? NO_DECKS;
  }

  add(deckId: string, oracleIds: ReadonlySet<string>): void {
    const slot = this.freeSlots.pop() ?? this.slots.size;
    this.slots.set(deckId, slot);
    this.cardsBySlot.set(slot, oracleIds);
    for (const id of oracleIds) this.flip(id, slot);
  }

  remove(deckId: string): void {
    const slot = this.slots.get(deckId);
    if (slot === undefined) return;
    for (const id of this.cardsBySlot.get(slot) ?? []) this.flip(id, slot);
    this.slots.delete(deckId);
    this.cardsBySlot.delete(slot);
    this.freeSlots.push(slot);
  }

  private flip(oracleId: string, slot: number): void {
    const word = slot >>> 5;
    let bits = this.decksWith(oracleId);
    if (word >= bits.length) {
      const longer = new Uint32Array(word + 1);
      longer.set(bits);
      this.bitsByCard.set(oracleId, (bits = longer));
    }
    bits[word]! ^= 1 << slot;
  }
}

/** The number of decks that are in both sets. */
export function countShared(a: DeckBits, b: DeckBits): number {
  let count = 0;
  for (let word = Math.min(a.length, b.length) - 1; word >= 0; word--) {
    let bits = a[word]! & b[word]!;
    if (bits === 0) continue;
    // Counts the bits in parallel: by twos, by fours, then by bytes.
    bits -= (bits >>> 1) & 0x55555555;
    bits = (bits & 0x33333333) + ((bits >>> 2) & 0x33333333);
    count += Math.imul((bits + (bits >>> 4)) & 0x0f0f0f0f, 0x01010101) >>> 24;
  }
  return count;
}
