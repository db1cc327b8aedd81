import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Card, CardSearchClient, type SearchOptions } from '#cards/core';
import { type ArenaCardEntry, ArenaDataService } from '#desktop/core';
import { Numbers } from '#util';

/** A card of our catalogue with the figures of an entry from Arena. */
export interface CardRow extends Card {
  arena_id: number;
  /** All the printings that the row stands for. */
  arenaIds: number[];
  quantity: number;
  remaining: number;
  percent?: number;
}

export interface RowOptions {
  /** Shows each entry's `remaining` as its quantity. */
  showRemaining?: boolean;
  /** Joins the printings of one name into one row. */
  byName?: boolean;
}

type NamedEntry = ArenaCardEntry & { name: string };

/** Finds our card records for Arena's ids. Each is fetched once, and kept under Arena's name. */
@Injectable()
export class OverlayRows {
  private readonly client = inject(CardSearchClient);
  private readonly data = inject(ArenaDataService);
  private readonly arenaCardCache = new Map<string, Card>();

  /** The rows by quantity, highest first. A card that the back end doesn't know gets none. */
  async build(list: readonly ArenaCardEntry[], options: RowOptions = {}): Promise<CardRow[]> {
    const database = this.data.getArenaDatabase();
    const entries = list.map((entry) => ({
      ...entry,
      arena_id: Numbers.ensureInteger(entry.arena_id),
      name: database.findCard(entry.arena_id)?.name ?? entry.name ?? `#${entry.arena_id}`,
    }));
    await this.fetchMissing(entries, (missing) => {
      const ids = new Set(missing.map(({ arena_id }) => arena_id));
      return { arena_id: [...ids].join(), limit: ids.size };
    });
    const named = entries.filter(({ name }) => !name.startsWith('#'));
    await this.fetchMissing(named, (missing) => {
      const names = new Set(missing.map(({ name }) => JSON.stringify(name)));
      return { name: [...names].join(), limit: names.size, unique: true };
    });

    const rows = new Map<unknown, CardRow>();
    for (const entry of entries) {
      const card = this.arenaCardCache.get(entry.name);
      const key = options.byName ? entry.name : entry;
      if (card) rows.set(key, joined(rows.get(key), rowOf(card, entry, options)));
      else console.log('Result did not match input length', entry.name);
    }
    return [...rows.values()].sort((a, b) => b.quantity - a.quantity);
  }

  private async fetchMissing(
    entries: NamedEntry[],
    searchFor: (missing: NamedEntry[]) => SearchOptions,
  ): Promise<void> {
    const missing = entries.filter(({ name }) => !this.arenaCardCache.has(name));
    if (!missing.length) return;
    for (const card of await firstValueFrom(this.client.getAllCards(searchFor(missing)))) {
      // The two databases may name one card differently, as "A // B" and "A".
      const entry =
        missing.find(({ arena_id }) => arena_id === card.arena_id) ??
        missing.find(
          ({ name }) => name === card.name || card.card_faces?.some((f) => f.name === name),
        );
      if (entry) this.arenaCardCache.set(entry.name, card);
      else console.log('Could not match card name', card.name);
    }
  }
}

function rowOf(card: Card, entry: ArenaCardEntry, { showRemaining }: RowOptions): CardRow {
  return {
    ...card,
    arena_id: entry.arena_id,
    arenaIds: [entry.arena_id],
    quantity: Numbers.ensureInteger(showRemaining ? entry.remaining : entry.quantity),
    remaining: Numbers.ensureInteger(entry.quantity),
  };
}

function joined(first: CardRow | undefined, row: CardRow): CardRow {
  if (!first) return row;
  return {
    ...first,
    arenaIds: [...first.arenaIds, row.arena_id],
    quantity: first.quantity + row.quantity,
    remaining: first.remaining + row.remaining,
  };
}
