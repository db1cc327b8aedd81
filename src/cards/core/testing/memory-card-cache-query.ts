/*
 * Keeps cards in a map by `id` and answers the queries of `CardCacheQuery` by scanning it. Both
 * single-card lookups go through `findById` and take its first match. Found cards are the stored
 * objects themselves, so changing one changes the store.
 */
import type { Provider } from '@angular/core';
import { CardCacheQuery } from '../database';
import type { SearchOptions } from '../query';
import type { Card } from '../records';

/** The card database without workers, which unit tests don't have. */
export class MemoryCardCacheQuery implements Pick<CardCacheQuery, keyof CardCacheQuery> {
  readonly cards = new Map<string, Card>();

  constructor(cards: readonly Card[] = []) {
    // Nothing is awaited inside `put`, so the cards are stored before the constructor returns.
    void this.put(cards);
  }

  async ready(): Promise<void> {}

  async findById(
    ids: readonly string[],
    property = 'id',
    options?: SearchOptions,
  ): Promise<Card[]> {
    const wanted = new Set<unknown>(ids);
    const field = (card: Card, name: string) => card[name as keyof Card];
    // Results come in the order of storing, not of `ids`, and an unknown id leaves no gap. Each
    // option names a card field that must be strictly equal.
    return [...this.cards.values()].filter(
      (card) =>
        wanted.has(field(card, property)) &&
        Object.entries(options ?? {}).every(([name, value]) => field(card, name) === value),
    );
  }

  async findOneById(id: string, property?: string): Promise<Card | undefined> {
    return (await this.findById([id], property))[0];
  }

  async findOneBySetcodeCollectorNumber(set: string, number: string): Promise<Card | undefined> {
    return (await this.findById([set], 'set_code', { collector_number: number }))[0];
  }

  async findNames(): Promise<Pick<Card, 'oracle_id' | 'name'>[]> {
    // Among cards with the same name, the `oracle_id` of the last one wins.
    const byName = new Map([...this.cards.values()].map((card) => [card.name, card.oracle_id]));
    return [...byName].map(([name, oracle_id]) => ({ oracle_id, name }));
  }

  async put(cards: readonly Card[]): Promise<number> {
    for (const card of cards) this.cards.set(card.id, card);
    return cards.length;
  }
}

/** Lets `CardPopulater` find these cards on the device. */
export function provideStoredCards(cards: readonly Card[] = []): Provider {
  return { provide: CardCacheQuery, useFactory: () => new MemoryCardCacheQuery(cards) };
}
