import { isSameOracleCard } from '#cards/core';
import {
  ALL_ZONES,
  type CardDiffEntry,
  type Deck,
  type DeckCard,
  type DeckChange,
  type DeckDiffField,
  type DeckLike,
  DeckPatch,
  type DeckZone,
  getChangeCount,
  getChangeTitle,
  getZoneCard,
  zoneOf,
} from '#decks/core';
import { Objects } from '#util';

// A history is listed newest first. The version of entry n is the saved deck with the entries
// before n taken back, which is right only if entry 0 is the save that made that deck.

export interface HistoryEntry extends Pick<DeckChange, 'id' | 'diff' | 'version'> {
  title: string;
  count: number;
  created: Date | string | undefined;
}

export const CREATION_ID = 'CREATED';

/** The back end's records of a deck, followed by an entry for its creation. */
export function toHistory(changes: readonly DeckChange[], deck: DeckLike): HistoryEntry[] {
  const { created } = deck;
  return [
    ...changes.map((change) => ({
      ...change,
      title: getChangeTitle(change),
      count: getChangeCount(change),
    })),
    { id: CREATION_ID, title: 'Deck created', created, diff: {}, count: 0, version: 0 },
  ];
}

/** The cards and the usual fields as the entry at `index` left them; or, with `field`, that alone. */
export function versionAt(
  saved: Deck,
  history: readonly HistoryEntry[],
  index: number,
  field?: DeckDiffField,
): Deck {
  const only = field && { patchCards: false, patchDetails: [field] };
  return DeckPatch.patch(saved, history, 0, index, { reverse: true, ...only });
}

/** The saved deck with the cards of a version, and nothing else of it. */
export function withCardsOf(saved: Deck, version: Deck, { keepIdeas = false } = {}): Deck {
  const { main, sb, command, maybe } = version;
  return { ...saved, main, sb, command, maybe: keepIdeas ? saved.maybe : maybe };
}

/** Whether two decks hold the same cards. What the ideas hold counts unless `skipIdeas` is set. */
export function haveSameCards(a: Deck, b: Deck, { skipIdeas = false } = {}): boolean {
  const zones = ALL_ZONES.filter((zone) => !skipIdeas || zone !== 'maybe');
  return zones.every((zone) => !DeckPatch.diffZone(a, b, zone).length);
}

/** Whether going back would change the ideas along with the deck proper. */
export function changesIdeasToo(saved: Deck, version: Deck): boolean {
  const differs = (zone: DeckZone) => DeckPatch.diffZone(version, saved, zone).length > 0;
  return differs('maybe') && (['main', 'sb', 'command'] as const).some(differs);
}

/** The edit that makes one entry of a deck as it is in `source`, where it may be absent. */
export function takeCard(deck: Deck, source: Deck, zone: DeckZone, entry: CardDiffEntry): DeckLike {
  // As diffs tell entries apart: an old one has no `refId`.
  const keyOf = ({ refId, id }: { refId?: string; id: string }) => refId ?? id;
  const isTapped = (other: DeckCard) => other.id === entry.id && keyOf(other) === keyOf(entry);
  const taken =
    zoneOf(source, zone).find(isTapped) ??
    (entry.refId ? null : getZoneCard(source, zone, entry, { comparator: isSameOracleCard }));
  // A change of printing keeps the `refId`, which must not end up in the zone twice.
  const others = zoneOf(deck, zone).filter(
    (other) => !isTapped(other) && !(taken && keyOf(other) === keyOf(taken)),
  );
  return { id: deck.id, [zone]: taken?.quantity ? [...others, taken] : others };
}

/** The edit that gives a deck one field of `source`. */
export function takeField(deck: Deck, source: Deck, field: DeckDiffField): DeckLike {
  const { id } = deck;
  if (field === 'rating' || field === 'tier') {
    return {
      id,
      details: Objects.deleteNils({ ...deck.details, [field]: source.details?.[field] }),
    };
  }
  if (field !== 'featuredCard') return { id, [field]: source[field] };
  const icon = source.featuredCard;
  return { id, featuredCard: icon ? { id: icon.id, oracle_id: icon.oracle_id } : null };
}
