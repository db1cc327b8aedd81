import type { CardLike } from '#cards/core/pure';
import {
  type DiffOptions,
  Diffs,
  getOwn,
  hasDifference,
  type Nil,
  Numbers,
  type ObjectDiff,
  Objects,
  setOwn,
  type StringDiff,
  Strings,
} from '#util';
import { type EntryKeyOptions, unmatchedEntries } from './unmatched-entries';

/** By field of an entry, its diff. That of `details` has only the details that changed. */
export interface CardDiff {
  details?: ObjectDiff;
  [field: string]: ObjectDiff | StringDiff | undefined;
}

export interface CardPatchOptions {
  /** Takes the change back. */
  reverse?: boolean;
  /** The fields, besides `details`, that an entry which lacks them may get; all by default. */
  include?: readonly string[];
  debug?: boolean;
}

export interface CardArrayDiffOptions<T> extends EntryKeyOptions<T>, DiffOptions {
  /** `false` keeps the two sides of a changed entry apart. */
  merge?: boolean;
}

export type DiffedCard<T> = T & { quantity: number; _diff?: CardDiff };

/** The diff that turns entry b, or no entry at all, into entry a. */
function diff<T extends CardLike>(
  a: T,
  b: T | Nil,
  { include = ['details'], mode }: Pick<CardArrayDiffOptions<T>, 'include' | 'mode'> = {},
): CardDiff {
  return Object.fromEntries(
    include.map((field) => [
      field,
      field === 'details'
        ? changedOnly(Diffs.diffObject(a.details, b?.details, { mode }))
        : Diffs.diffAny(a[field], b?.[field], { mode }),
    ]),
  );
}

/** Patches the details. Of the other fields it only fills in those that the entry lacks. */
function patch<T extends CardLike>(entry: T, change: CardDiff, options: CardPatchOptions = {}): T {
  const { reverse, debug, include = Object.keys(change) } = options;
  if (debug) console.log('card.patch:', options, JSON.stringify(entry), JSON.stringify(change));

  const patchDetails = reverse ? Diffs.unpatchObject : Diffs.patchObject;
  const patched = { ...entry, details: patchDetails(entry.details, changedOnly(change.details)) };
  for (const field of include) {
    const fieldDiff = getOwn(change, field);
    if (Object.hasOwn(patched, field) || !Array.isArray(fieldDiff)) continue;
    if (debug) console.log('card.patch.prop:', options, field, undefined, fieldDiff);
    const value = (reverse ? Diffs.unpatchAny : Diffs.patchAny)<unknown>(undefined, fieldDiff);
    if (!Strings.isNilOrEmpty(value)) setOwn<unknown>(patched, field, value);
  }
  return patched;
}

/** The entries that differ between two lists, each with its quantity in a minus that in b. */
function diffCardArray<T extends CardLike>(
  a: readonly T[] | Nil,
  b: readonly T[] | Nil,
  options: CardArrayDiffOptions<T> = {},
): DiffedCard<T>[] {
  const changes = new Map<unknown, { first: T; side: number; earlier?: T; quantity: number }>();
  for (const unmatched of unmatchedEntries(a, b, options)) {
    const { entry, side, id } = unmatched;
    const key = options.merge === false ? unmatched : id;
    const change = changes.get(key) ?? { first: entry, side, quantity: 0 };
    if (side > change.side) Object.assign(change, { first: entry, side, earlier: change.first });
    else if (side < change.side) change.earlier ??= entry;
    change.quantity += side * Numbers.ensureInteger(entry.quantity);
    changes.set(key, change);
  }
  return [...changes.values()].map(({ first, earlier, quantity }) => ({
    ...first,
    quantity,
    ...(!!options.include?.length && { _diff: diff(first, earlier, options) }),
  }));
}

function changedOnly(details: ObjectDiff | Nil): ObjectDiff {
  const members = Objects.isObject(details) ? Object.entries(details) : [];
  return Object.fromEntries(members.filter(([, member]) => hasDifference(member)));
}

/** Diffs and patches of single entries, and the diff of two lists of them. */
export const CardPatch = { diff, patch, diffCardArray } as const;
