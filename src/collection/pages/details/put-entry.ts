import {
  type Binder,
  type BinderEntry,
  editBinder,
  type EntryRef,
  removeEntries,
} from '#collection/core';

/**
 * The binder with an earlier state of one entry: its `refId` leaves every printing, and then
 * `entry`, if there is one, stands under the card's printing.
 */
export function putEntry(binder: Binder, card: EntryRef, entry: BinderEntry | undefined): Binder {
  return editBinder(binder, (draft) => {
    removeEntries(draft, [card]);
    if (entry?.quantity) draft.setEntries(card, [...draft.entriesAt(card), entry]);
  }).binder;
}
