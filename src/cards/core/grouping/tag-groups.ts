import { Strings } from '#util';
import { RESERVED_TAG } from '../analyzer/card-rules';
import type { CardLike, CardListCard } from '../records';
import type { CardGroupConfig } from './card-group';
import { CardGroupSorter } from './card-group-sorter';
import { getGroupsByType } from './type-groups';

/** Where an entry with several tags goes: to all their groups, or to one of them. */
export type TagGroupMode = 'all' | 'first group' | 'first tag';

export interface TagGroupOptions {
  /** The groups, in order. "other" stands for the untagged cards, by type. */
  tags?: readonly string[];
  mode?: TagGroupMode | (string & {});
}

export function getGroupsByTags<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
  tagOptions?: TagGroupOptions,
): CardGroupConfig<T>[] {
  const names = [...new Set(tagOptions?.tags?.map(normalize))];
  const tags = names.filter((name) => name !== RESERVED_TAG);
  const placementsOf = perList((cards) => place(cards, tags, tagOptions?.mode));

  return names.flatMap((tag): CardGroupConfig<T>[] => {
    if (tag === RESERVED_TAG) {
      return getGroupsByType<T>({
        ...options,
        title: 'Un-tagged',
        excludes: (card, cards) => placementsOf(cards).has(card) || options.excludes?.(card, cards),
      });
    }
    return [
      {
        ...options,
        title: Strings.capitalizeFirst(tag),
        sort: options.sort ?? CardGroupSorter.sortCMCAlpha,
        includes: (card, cards) => placementsOf(cards).get(card)?.includes(tag),
      },
    ];
  });
}

/** For each tagged entry, the tags of the groups that take it. */
function place(
  cards: readonly CardLike[],
  tags: readonly string[],
  mode: string | undefined,
): Map<CardLike, string[]> {
  const placements = new Map<CardLike, string[]>();
  for (const card of cards) {
    const own = card.details?.tags?.map(normalize);
    const carried = tags.filter((tag) => own?.includes(tag));
    if (carried.length) placements.set(card, carried);
  }
  if (mode === 'all') return placements;

  const byFirstTag = mode === 'first tag' ? placeByFirstTag(cards, tags) : undefined;
  const isKnownMode = byFirstTag || mode === 'first group';
  for (const [card, carried] of placements) {
    // An entry that its first tag doesn't place goes to the first group that fits.
    placements.set(card, isKnownMode ? [byFirstTag?.get(card) ?? carried[0]!] : []);
  }
  return placements;
}

/** The entries of one card in one zone get only one group this way: the earliest that any names. */
function placeByFirstTag(
  cards: readonly CardLike[],
  tags: readonly string[],
): Map<CardLike, string> {
  const byFirstTag = new Map<string, CardLike[]>(tags.map((tag) => [tag, []]));
  for (const card of cards) byFirstTag.get(normalize(card.details?.tags?.[0] ?? ''))?.push(card);

  const claims = new Map<string, string>();
  const placed = new Map<CardLike, string>();
  for (const [tag, entries] of byFirstTag) {
    for (const card of entries) {
      const key = `${card.oracle_id}_${card.zone}`;
      if ((claims.get(key) ?? tag) !== tag) continue;
      if (card.oracle_id) claims.set(key, tag);
      placed.set(card, tag);
    }
  }
  return placed;
}

/** Works something out once for each list, so that the same configs serve any number of lists. */
function perList<R>(compute: (cards: readonly CardLike[]) => R): (cards: readonly CardLike[]) => R {
  const results = new WeakMap<readonly CardLike[], R>();
  return (cards) => {
    if (!results.has(cards)) results.set(cards, compute(cards));
    return results.get(cards)!;
  };
}

function normalize(tag: string): string {
  return tag.trim().toLowerCase();
}
