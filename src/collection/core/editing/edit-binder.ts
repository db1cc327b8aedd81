import type { CardIndex, CardRef } from '#cards/core/pure';
import { getOwn, setOwn } from '#util';
import type { Binder, BinderEntry } from '../records';
import { getCardCount, getRefList, sumQuantities } from '../rules/pure';

/** A binder's entries while they are being edited. */
export interface BinderDraft {
  /** The binder's current entries. Change them only through `setEntries`. */
  readonly cards: Readonly<CardIndex<BinderEntry>>;
  entriesAt(printing: CardRef): readonly BinderEntry[];
  setEntries(printing: CardRef, entries: BinderEntry[]): void;
}

/** The sums of the indexes made here, so that the next edit need not count them again. */
const TOTALS = new WeakMap<CardIndex<BinderEntry>, number>();

/**
 * Makes every edit of a binder's entries. The index is copied once, at the first change, and shares
 * every card that is not touched; empty keys go; `totalCards` is the sum of what is left. An edit
 * that changes nothing gives the binder itself.
 */
export function editBinder<Result>(
  binder: Binder,
  edit: (draft: BinderDraft) => Result,
): { binder: Binder; result: Result } {
  const original = binder.cards ?? {};
  let cards = original;
  let growth = 0;

  const entriesAt = (printing: CardRef) => getRefList({ cards }, printing);
  const setEntries = (printing: CardRef, entries: BinderEntry[]) => {
    const { oracle_id, id } = printing;
    // Under any other key the entry would be stored, but never found or sent again.
    if (!oracle_id || !id) throw new Error('A binder entry needs an id and an oracle_id.');
    growth += sumQuantities(entries) - sumQuantities(entriesAt(printing));
    if (cards === original) cards = { ...original };

    const printings = { ...getOwn(cards, oracle_id), [id]: entries };
    if (!entries.length) delete printings[id];
    if (Object.keys(printings).length) setOwn(cards, oracle_id, printings);
    else delete cards[oracle_id];
  };

  const result = edit({
    get cards() {
      return cards;
    },
    entriesAt,
    setEntries,
  });
  if (cards === original) return { binder, result };

  const totalCards = (TOTALS.get(original) ?? getCardCount(original)) + growth;
  TOTALS.set(cards, totalCards);
  return { binder: { ...binder, cards, totalCards }, result };
}
