import { type Card, cardIsToken, type CardPart } from '#cards/core';
import { type DeckLike, getCombinedZones, PLAYED_ZONES, type PopulatedDeckCard } from '#decks/core';
import type { Nil } from '#util';

/** One card of a deck, with the tokens and emblems that it makes. */
export interface TokenGroup {
  /** The card's oracle id. */
  id: string;
  source: PopulatedDeckCard;
  tokens: Card[];
}

/** The entries of main deck and sideboard that could make tokens. */
export function possibleSourcesOf(deck: DeckLike<PopulatedDeckCard> | Nil): PopulatedDeckCard[] {
  return getCombinedZones(deck, { zones: PLAYED_ZONES }).filter((entry) => !cardIsToken(entry));
}

/** The printings of the tokens and emblems that an entry makes. */
export function tokenIdsOf(entry: PopulatedDeckCard): string[] {
  const isMade = ({ name, component, type_line }: CardPart) =>
    name?.endsWith('Emblem') ||
    component === 'token' ||
    component === 'emblem' ||
    (type_line?.includes('Card') && name !== entry.name);
  return (entry.all_parts ?? []).filter(isMade).map(({ id }) => id);
}

/** One group for each card that makes any, with those of its tokens that are among the records. */
export function toTokenGroups(
  entries: readonly PopulatedDeckCard[],
  records: readonly Card[],
): TokenGroup[] {
  const sources = new Map(entries.map((entry) => [entry.oracle_id, entry]));
  const made = new Map<string, string[]>();
  for (const entry of entries) {
    const ids = tokenIdsOf(entry);
    if (ids.length) made.set(entry.oracle_id, [...(made.get(entry.oracle_id) ?? []), ...ids]);
  }
  return [...made].map(([id, ids]) => ({
    id,
    source: sources.get(id)!,
    tokens: records.filter((record) => ids.includes(record.id)),
  }));
}
