import { type CardLike, type CardListCard, presentIdOf } from '#cards/core';
import { type Nil, Numbers, Threads, Uuids } from '#util';
import type { PopulatedBinderEntry } from '../records';

/** An entry's move from one printing to another. */
export interface CardVersionChange {
  current: CardListCard;
  next: CardListCard;
}

export interface SearchMergeOptions {
  /** The search results, each with its finish among its details. */
  population?: readonly CardListCard[] | Nil;
  /** Each entry's moves, oldest first. An entry stays beside the result that it started from. */
  versionChanges?: Record<string, readonly CardVersionChange[]> | Nil;
  /** Gives a row of the quantity 0 to a result that the binder lacks. */
  fallbackToUnpopulated?: boolean;
  /** Keeps such a row only for a card that has no other. */
  unique?: boolean;
  /** Hears of each result that gets no row. */
  onInvalidRef?: (card: CardListCard) => void;
}

const CARDS_PER_TURN = 1000;

/** One row for each entry that a search result stands for, in its finish, in the results' order. */
export async function mergeSearchResults(
  entries: readonly (CardLike | Nil)[] | Nil,
  options: SearchMergeOptions = {},
  isCancelled = () => false,
): Promise<PopulatedBinderEntry[]> {
  const { fallbackToUnpopulated, unique, onInvalidRef } = options;
  const held = (entries ?? []).filter((entry) => !!entry);
  const byId = Map.groupBy(held, presentIdOf);
  const byRefId = Map.groupBy(held, ({ refId }) => refId);
  const rows: PopulatedBinderEntry[] = [];
  const rowCounts = new Map<string, number>();
  const shown = new Set<CardLike>();

  const addRow = (card: CardListCard, fields: CardLike) => {
    rows.push(toRow(card, fields));
    rowCounts.set(card.oracle_id, (rowCounts.get(card.oracle_id) ?? 0) + 1);
  };

  for (const [position, card] of withMovedPrintings(options).entries()) {
    const candidates =
      byId.get(presentIdOf(card)) ?? (card.refId ? byRefId.get(card.refId) : null) ?? [];
    const matches = candidates.filter(({ details }) => details?.finish === card.details?.finish);
    for (const entry of matches) {
      // A moved entry is reached twice when its new printing is among the results as well.
      if (!shown.has(entry)) addRow(card, entry);
      shown.add(entry);
    }
    if (!matches.length && !fallbackToUnpopulated) onInvalidRef?.(card);
    else if (!matches.length && !(unique && rowCounts.has(card.oracle_id))) {
      addRow(card, { refId: card.refId || Uuids.generateUUID(), quantity: 0 });
    }

    if ((position + 1) % CARDS_PER_TURN) continue;
    await Threads.yield();
    if (isCancelled()) return [];
  }
  return unique
    ? rows.filter((row) => row.quantity > 0 || rowCounts.get(row.oracle_id) === 1)
    : rows;
}

function withMovedPrintings({ population, versionChanges }: SearchMergeOptions): CardListCard[] {
  const chains = Map.groupBy(Object.values(versionChanges ?? {}), (chain) => chain[0]?.current.id);
  return (population ?? []).flatMap((card) => [
    card,
    ...(chains.get(card.id) ?? []).flatMap((chain) => chain.at(-1)?.next ?? []),
  ]);
}

function toRow(card: CardListCard, fields: CardLike): PopulatedBinderEntry {
  const merged: CardListCard & { foil?: unknown; nonfoil?: unknown } = { ...card, ...fields };
  const { foil: _foil, nonfoil: _nonfoil, ...row } = merged;
  const quantity = Numbers.ensureInteger(fields.quantity);
  return { ...row, quantity, details: { finish: card.details?.finish } };
}
