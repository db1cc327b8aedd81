// What the diffs and replays of decks and of binders have in common.

import type { CardLike } from '#cards/core/pure';
import { type ArrayDiff, Diffs, type Nil, type StringDiff } from '#util';
import type { FeaturedCard } from '../records';
import type { CardDiffEntry, FeaturedCardDiffEntry } from './card-list-diffs';
import { type CardArrayDiffOptions, CardPatch, type CardPatchOptions } from './card-patch';

/** Newest first. */
export type History<Diff> = readonly { diff?: Diff | null }[] | Nil;

export type ReplayOptions = Pick<CardPatchOptions, 'reverse' | 'debug'>;

export type EntryChange = Partial<CardDiffEntry>;

export function diffEntries(
  a: readonly CardLike[] | Nil,
  b: readonly CardLike[] | Nil,
  options: CardArrayDiffOptions<CardLike>,
): CardDiffEntry[] {
  return CardPatch.diffCardArray(a, b, options).map(
    ({ id, oracle_id, refId, quantity, _diff }) =>
      ({
        ...(id && { id }),
        ...(oracle_id && { oracle_id }),
        ...(refId && { refId }),
        quantity,
        ..._diff,
      }) as CardDiffEntry,
  );
}

/** The diffs from position `from` up to `to`: oldest first, or newest first to take them back. */
export function diffsToReplay<Diff>(
  changes: History<Diff>,
  from: number,
  to: number,
  { reverse }: ReplayOptions,
): Diff[] {
  const taken = (changes ?? []).slice(Math.max(from, 0), Math.max(to, 0));
  const diffs = taken.flatMap((change) => (change?.diff ? [change.diff] : []));
  return reverse ? diffs : diffs.reverse();
}

/** Patches an entry's details. An entry that had none, and gets none, stays without. */
export function patchEntryDetails<T extends CardLike>(
  entry: T,
  { details }: EntryChange,
  options: ReplayOptions,
): T {
  const patched = CardPatch.patch(entry, { details }, options);
  return entry.details || Object.keys(patched.details ?? {}).length ? patched : entry;
}

/** `value` has to be read as it was for the diff, with the same stand-in for a missing one. */
function replayValue<T>(value: T, diff: StringDiff, { reverse }: ReplayOptions): T {
  return (reverse ? Diffs.unpatchAny : Diffs.patchAny)(value, diff);
}

function replayTags(
  tags: string[] | Nil,
  diff: ArrayDiff<string>,
  { reverse }: ReplayOptions,
): string[] {
  return (reverse ? Diffs.unpatchArray : Diffs.patchArray)(tags, diff);
}

function replayIcon(
  diff: FeaturedCardDiffEntry[],
  { reverse }: ReplayOptions,
): FeaturedCard | null {
  const reached = diff.find(({ quantity }) => (reverse ? quantity < 0 : quantity > 0));
  if (!reached) return null;
  const { quantity: _sign, ...icon } = reached;
  return icon as FeaturedCard;
}

interface ListFieldDiffs {
  tags?: ArrayDiff<string> | Nil;
  featuredCard?: FeaturedCardDiffEntry[] | Nil;
}

/**
 * The patch that one step of a history makes to a field of a deck or binder, if it changes that
 * field. `values` reads the plain fields as the diff read them.
 */
export function replayField<L extends { tags?: string[] | Nil }, F extends string>(
  list: L,
  step: ListFieldDiffs & Partial<Record<F, StringDiff | Nil>>,
  field: NoInfer<F> | keyof ListFieldDiffs,
  values: Record<F, (list: L) => unknown>,
  options: ReplayOptions,
): Record<string, unknown> | Nil {
  if (field === 'tags') return step.tags && { tags: replayTags(list.tags, step.tags, options) };
  if (field === 'featuredCard') {
    return step.featuredCard && { featuredCard: replayIcon(step.featuredCard, options) };
  }
  const change = step[field];
  return change && { [field]: replayValue(values[field](list), change, options) };
}
