import type { CardDetails, CardEntryFields, Finish } from '#cards/core/pure';
import {
  addEntry,
  type BinderDraft,
  changeDetails,
  changeQuantity,
  getRefList,
} from '#collection/core';
import type { DeckCard } from '#decks/core/pure';
import type { CardMergeMode } from '#search/picker';
import { Dates, Objects, Uuids } from '#util';
import { ownFinishOf } from '../own-finish-of';
import type { Transfer } from './transfer';

// Only the entries that the target held before can take copies. Two arriving entries of one
// printing thus stay two, and each keeps its own price and notes.

/** In a binder, copies merge only with an entry of their printing and their finish. */
export function handleBinderMerge(
  draft: BinderDraft,
  transfers: readonly Transfer[],
  mode: CardMergeMode,
): void {
  const matches = transfers.map((transfer) =>
    mode === 'append'
      ? undefined
      : withFinish(getRefList(draft, transfer), transfer.details.finish),
  );
  transfers.forEach((transfer, position) => {
    const match = matches[position];
    if (!match) return void addEntry(draft, transfer, transfer.quantity);
    const { id, oracle_id } = transfer;
    const at = { id, oracle_id, refId: match.refId, details: match.details };
    const held = draft.entriesAt(at).find(({ refId }) => refId && refId === at.refId) ?? match;
    changeQuantity(draft, at, transfer.quantity);
    changeDetails(draft, at, mergeDetails(held.details, transfer.details, mode));
  });
}

/** In a deck's zone, an entry of the printing in another finish will do. */
export function handleDeckMerge(
  zone: readonly DeckCard[],
  transfers: readonly Transfer[],
  mode: CardMergeMode,
): DeckCard[] {
  const byPrinting = Map.groupBy(mode === 'append' ? [] : zone, ({ id }) => id);
  const merged = new Map<DeckCard, DeckCard>();
  const added: DeckCard[] = [];
  const now = Dates.localNow().toISOString();
  for (const { id, oracle_id, quantity, details: given } of transfers) {
    const details = Objects.clone(given);
    const entries = byPrinting.get(id) ?? [];
    const match = withFinish(entries, details.finish) ?? entries[0];
    if (match) {
      const held = merged.get(match) ?? match;
      const changes = mergeDetails(held.details, details, mode);
      merged.set(match, { ...held, quantity: held.quantity + quantity, details: changes });
    } else {
      const refId = Uuids.generateUUID();
      added.push({ id, oracle_id, refId, quantity, details: { added: now, ...details } });
    }
  }
  return [...zone.map((entry) => merged.get(entry) ?? entry), ...added];
}

function withFinish<Entry extends CardEntryFields>(entries: readonly Entry[], finish: Finish) {
  return entries.find((entry) => (ownFinishOf(entry) ?? 'nonfoil') === finish);
}

function mergeDetails(
  held: CardDetails | undefined,
  arriving: CardDetails,
  mode: CardMergeMode,
): CardDetails {
  return mode === 'overwrite' ? { ...held, ...arriving } : { ...arriving, ...held };
}
