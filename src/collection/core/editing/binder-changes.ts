import { listify } from '#cards/core/pure';
import { changeEntry, entryChanges, type EntryEdit } from '#decks/core/pure';
import { getOwn } from '#util';
import type { Binder } from '../records';
import { editBinder } from './edit-binder';
import { findStoredEntry } from '../rules/pure';

export function binderChanges(before: Binder, after: Binder): EntryEdit[] {
  const keys = Object.keys({ ...before.cards, ...after.cards });
  const touched = keys.filter((key) => getOwn(before.cards, key) !== getOwn(after.cards, key));
  const entriesOf = ({ cards }: Binder) =>
    listify(Object.fromEntries(touched.map((key) => [key, getOwn(cards, key) ?? {}])));
  return entryChanges(entriesOf(before), entriesOf(after));
}

/** Makes the changes in another copy of the binder. It loses no more copies than it holds. */
export function changeBinder(binder: Binder, changes: readonly EntryEdit[]): Binder {
  return editBinder(binder, (draft) => {
    for (const { entry, delta } of changes) {
      // The other copy may hold the entry in another printing.
      const at = (delta < 0 && findStoredEntry(draft, entry)) || entry;
      draft.setEntries(at, changeEntry(draft.entriesAt(at), entry, delta));
    }
  }).binder;
}
