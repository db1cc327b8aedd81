import type { CardEntryFields, CardLike, CardRef, Finish } from '#cards/core/pure';
import { type BinderLike, hasSameRefId, indexFindAll, type Listed } from '#collection/core/pure';
import type { Nil } from '#util';

/**
 * The entry as the binder holds it now. A page's row may be older, and a search row has no details
 * but the finish, so every action starts here.
 */
export function findStoredEntry(
  binder: BinderLike | Nil,
  row: CardRef & CardEntryFields,
): Listed | undefined {
  const predicate = (entry: Listed) => hasSameRefId(entry, row);
  return indexFindAll(binder?.cards, row, { exact: !row.refId, predicate })[0];
}

/** The finish that an entry names, in its details or by the legacy flag. */
export function ownFinishOf({ details, foil, name }: CardLike): Finish | undefined {
  // On a card record, `foil` only says that the printing exists in foil.
  return details?.finish ?? (foil && !name ? 'foil' : undefined);
}
