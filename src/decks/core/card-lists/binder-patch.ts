import { type CardIndex, type CardLike, type IndexedEntry, listify } from '#cards/core/pure';
import { Diffs, getOwn, type Nil, Numbers, Objects, removeCommon, setOwn } from '#util';
import { type CardCoordinate, requireCoordinate } from './card-coordinate';
import { CardIndexOperations } from './card-index-operations';
import type { BinderDiff, CardDiffEntry, PatchableBinder } from './card-list-diffs';
import { CardPatch } from './card-patch';
import { BINDER_ENTRY_KEY, BINDER_VALUES, listUnshared } from './compared-content';
import {
  diffEntries,
  diffsToReplay,
  type EntryChange,
  type History,
  patchEntryDetails,
  replayField,
  type ReplayOptions,
} from './replay';
import type { EntryIdOptions } from './unmatched-entries';

export type BinderDiffField = Exclude<keyof BinderDiff, 'cards'>;

export interface BinderPatchOptions extends ReplayOptions {
  patchCards?: boolean;
  patchTotals?: boolean;
  /** The fields to replay, or `false` for none. */
  patchDetails?: boolean | readonly BinderDiffField[];
}

const REPLAYED_FIELDS = ['name', 'description', 'tags', 'type'] as const;

/** The diff that turns binder b into binder a. */
function diff(
  a: PatchableBinder | Nil,
  b: PatchableBinder | Nil,
  options?: EntryIdOptions,
): BinderDiff {
  const value = (field: keyof typeof BINDER_VALUES) =>
    Diffs.diffProp(a ?? {}, b ?? {}, BINDER_VALUES[field]);
  const icon = (binder: PatchableBinder | Nil): CardLike[] => [
    { ...binder?.featuredCard, quantity: binder?.featuredCard ? 1 : 0 },
  ];
  const members: BinderDiff = {
    cards: diffEntries(listUnshared(a?.cards, b?.cards), listUnshared(b?.cards, a?.cards), {
      ...BINDER_ENTRY_KEY,
      idProp: options?.idProp ?? BINDER_ENTRY_KEY.idProp,
    }),
    featuredCard: CardPatch.diffCardArray(icon(a), icon(b), { idProp: 'id' }),
    name: value('name'),
    description: value('description'),
    tags: Diffs.diffArray(a?.tags, b?.tags),
    type: value('type'),
    inventoryEnabled: value('inventoryEnabled'),
  };
  removeCommon(members);
  return members;
}

/** Applies the change of one entry to an index. `difference` has the sign that it is to have. */
function patchEntry<T extends IndexedEntry>(
  index: CardIndex<T>,
  coordinate: Partial<CardCoordinate>,
  change: EntryChange,
  difference: number,
  options: ReplayOptions = {},
): CardIndex<T> {
  const operations = CardIndexOperations.instance;
  const at = requireCoordinate(coordinate);
  const found = operations.getRefFrom(index, at);
  if (!found) {
    const bare = { refId: change.refId } as T;
    const rebuilt = patchEntryDetails(bare, change, { ...options, reverse: false });
    return operations.updateCardQuantityDifference(index, at, rebuilt, difference);
  }

  // By identity, since an older entry has no `refId` to be found by again.
  const predicate = (entry: T) => entry === found;
  const quantity = Numbers.ensureInteger(found.quantity) + Numbers.ensureInteger(difference);
  if (quantity <= 0) return operations.indexRemoveFrom(index, at, { predicate });
  const patched = patchEntryDetails({ ...found, quantity }, change, options);
  return operations.indexMapCoord(
    index,
    at,
    () => operations.reduce(patched, { retainProps: [] }),
    { predicate },
  );
}

/** A deep copy of the binder with the changes from `from` up to, but without, `to` replayed. */
function patch<B extends PatchableBinder>(
  binder: B,
  changes: History<BinderDiff>,
  from: number,
  to: number,
  options: BinderPatchOptions = {},
): B {
  const { patchCards = true, patchTotals = true, patchDetails = true } = options;
  const fields = patchDetails === true ? REPLAYED_FIELDS : patchDetails || [];
  const patched = Objects.clone(binder);
  for (const step of diffsToReplay(changes, from, to, options)) {
    for (const change of patchCards ? (step.cards ?? []) : []) {
      patchInPlace((patched.cards ??= {}), change, options);
    }
    if (patchTotals)
      patched.totalCards = CardIndexOperations.instance.getTotalQuantity(patched.cards);
    for (const field of fields)
      Object.assign(
        patched,
        replayField<PatchableBinder, keyof typeof BINDER_VALUES>(
          patched,
          step,
          field,
          BINDER_VALUES,
          options,
        ),
      );
  }
  return patched;
}

/** Patches an index of the one card, so that a long diff doesn't copy a large binder for each entry. */
function patchInPlace(cards: CardIndex, change: CardDiffEntry, options: ReplayOptions): void {
  const { oracle_id, quantity } = change;
  const card = { [oracle_id]: getOwn(cards, oracle_id) ?? {} };
  const patched = patchEntry(card, change, change, options.reverse ? -quantity : quantity, options);
  const printings = getOwn(patched, oracle_id);
  if (printings) setOwn(cards, oracle_id, printings);
  else delete cards[oracle_id];
}

/** The diff of two binders, and its replay in either direction. */
export const BinderPatch = { diff, patch, patchEntry, listify } as const;
