import { type CardIndex, indexify, listify } from '#cards/core/pure';
import {
  type Binder,
  type BinderSelection,
  findStoredEntry,
  getCardCount,
  getEntryCount,
  type Listed,
  type SelectionEntry,
} from '#collection/core/pure';
import { getOwn, Numbers, setOwn } from '#util';

/** The selected entries as the binder holds them, each with its selected quantity. */
export function listSelected(binder: Binder, selection: BinderSelection): Listed[] {
  return listify(selection).flatMap((selected) => {
    const entry = findStoredEntry(binder, selected);
    if (entry) entry.quantity = Math.min(entry.quantity, selected.quantity);
    return entry ?? [];
  });
}

/** Adds entries to a selection in full. Those that are selected already keep their quantity. */
export function withEntriesSelected(selection: BinderSelection, index: CardIndex): BinderSelection {
  const known = refIdsOf(selection);
  const result = { ...selection };
  for (const [oracleId, printings] of Object.entries(index)) {
    const selected = { ...getOwn(selection, oracleId) };
    for (const [id, entries] of Object.entries(printings)) {
      const added = entries
        .filter(({ refId, quantity }) => !known.has(refId) && Numbers.ensureInteger(quantity) > 0)
        .map(({ refId, quantity }) => ({ refId, quantity }) as SelectionEntry);
      if (added.length) setOwn(selected, id, [...(getOwn(selected, id) ?? []), ...added]);
    }
    if (Object.keys(selected).length) setOwn(result, oracleId, selected);
  }
  return result;
}

/** The part of a selection that is among the given entries, or the part that is not. */
export function filterSelection(
  selection: BinderSelection,
  index: CardIndex,
  keep: 'among' | 'others',
): BinderSelection {
  const among = refIdsOf(index);
  const kept = listify(selection).filter(({ refId }) => among.has(refId) === (keep === 'among'));
  return indexify(kept);
}

export function countEntries(entries: number): string {
  return `${entries} ${entries === 1 ? 'entry' : 'entries'}`;
}

export function countCopies(cards: number): string {
  return `${cards} ${cards === 1 ? 'card' : 'cards'}`;
}

/** "2 entries (5 cards)": the size of an index, less that of what is left of it. */
export function describeSize(index: CardIndex, left: CardIndex = {}): string {
  const entries = countEntries(getEntryCount(index) - getEntryCount(left));
  return `${entries} (${countCopies(getCardCount(index) - getCardCount(left))})`;
}

function refIdsOf(index: CardIndex): Set<string | undefined> {
  const entries = Object.values(index).flatMap((printings) => Object.values(printings).flat());
  return new Set(entries.map(({ refId }) => refId));
}
