import type { CardLike } from '#cards/core';
import type { CollectionIndexResult } from '#collection/core';
import { Numbers } from '#util';

const NOTHING: CollectionIndexResult = { haves: [], wants: [], custom: [], trades: [] };

/** How many copies of one printing the inventory holds. */
export interface CopyCounts {
  inBinders: number;
  inDecks: number;
  wanted: number;
}

const NO_COPIES: CopyCounts = { inBinders: 0, inDecks: 0, wanted: 0 };

/** The owned entries of a list's cards, counted once so that a row looks its own up. */
export class OwnedCopies {
  private readonly counts = new Map<string | undefined, CopyCounts>();

  constructor(
    readonly inBinders = NOTHING,
    readonly inDecks = NOTHING,
  ) {
    this.count('inBinders', inBinders.haves);
    this.count('inDecks', inDecks.haves);
    this.count('wanted', inBinders.wants);
  }

  countsOf({ id }: CardLike): CopyCounts {
    return this.counts.get(id) ?? NO_COPIES;
  }

  totalOf(card: CardLike): number {
    const { inBinders, inDecks } = this.countsOf(card);
    return inBinders + inDecks;
  }

  private count(place: keyof CopyCounts, entries: CollectionIndexResult['haves']): void {
    for (const { id, quantity } of entries) {
      const counts = this.counts.get(id) ?? { ...NO_COPIES };
      counts[place] += Numbers.ensureInteger(quantity);
      this.counts.set(id, counts);
    }
  }
}
