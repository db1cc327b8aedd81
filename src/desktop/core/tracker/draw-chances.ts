import type { ArenaCard, ArenaCardDatabase } from './arena-card-database';
import type { ArenaGame } from './arena-game';
import type { ArenaCardEntry } from './records';

type Named = Pick<ArenaCardEntry, 'arena_id' | 'name'>;

/** What one seat's library holds at one moment. All printings of a name count together. */
export class DrawChances {
  readonly librarySize: number;
  private readonly starting = new Map<string | undefined, number>();
  private readonly seen = new Map<string | undefined, number>();

  constructor(
    private readonly database: ArenaCardDatabase,
    game: ArenaGame | undefined,
    seat: number,
  ) {
    this.librarySize = game?.getLibraryFor(seat).length ?? 0;
    const deck = game?.deck.main ?? [];
    for (const entry of deck) this.add(this.starting, entry, entry.quantity || 1);
    for (const [arena_id, count] of game?.getPlayerNonLibraryCards(seat) ?? []) {
      const card = database.findCard(arena_id);
      if (!card) continue;
      // A two-sided card on its back has another id and name, but the number of its front.
      const front = this.starting.has(card.name)
        ? undefined
        : deck.find((entry) => isSamePrinting(card, database.findCard(entry.arena_id)));
      this.add(this.seen, front ?? { arena_id }, count);
    }
  }

  getStartingQuantity(card: Named): number {
    return this.starting.get(this.nameOf(card)) ?? 0;
  }

  /** Below 0 when more copies were seen than the deck holds. */
  getCardsRemaining(card: Named): number {
    const seen = this.seen.get(this.nameOf(card)) ?? 0;
    return this.librarySize ? this.getStartingQuantity(card) - seen : 0;
  }

  /** In percent, not rounded. */
  getChanceToDraw(card: Named): number {
    return this.librarySize ? (this.getCardsRemaining(card) / this.librarySize) * 100 : 0;
  }

  /** Arena's own name, since our catalogue may say "A // B" where Arena says "A". */
  private nameOf({ arena_id, name }: Named): string | undefined {
    return this.database.findCard(arena_id)?.name ?? name;
  }

  private add(counts: Map<string | undefined, number>, card: Named, count: number): void {
    const name = this.nameOf(card);
    counts.set(name, (counts.get(name) ?? 0) + count);
  }
}

function isSamePrinting(a: ArenaCard, b?: ArenaCard): boolean {
  return !!a.collector_number && a.collector_number === b?.collector_number && a.set === b.set;
}
