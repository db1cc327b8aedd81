import type { Card, CardListCard } from '#cards/core/pure';
import type { Nil } from '#util';
import {
  ALL_ZONES,
  type DeckCard,
  type DeckLike,
  type DeckZone,
  type PopulatedDeckCard,
  zoneOf,
} from '../records';

/** The deck with populated entries in its four zones. */
export type Populated<D extends DeckLike> = Omit<D, DeckZone> &
  Record<DeckZone, PopulatedDeckCard[]>;

export type CardTable = ReadonlyMap<string, Card>;

/** By printing; of two records of one printing the later counts. */
export function toCardTable(population: readonly (CardListCard | Nil)[] | Nil): CardTable {
  return new Map(
    population?.flatMap((card) => (card ? [[card.id, withoutEntryFields(card)]] : [])),
  );
}

/** The distinct printings of the decks' icons and entries, the tokens apart. */
export function printingsOf(decks: readonly DeckLike[]): string[] {
  const references = decks.flatMap((deck) => [
    deck.featuredCard,
    ...ALL_ZONES.flatMap((zone) => zoneOf(deck, zone)),
  ]);
  return [...new Set(references.flatMap((reference) => reference?.id || []))];
}

/** Joins entries and icon with their cards. Those whose card is not in the table are left out. */
export function joinCards<D extends DeckLike>(deck: D, cards: CardTable): Populated<D> {
  const populate = (zone: DeckZone) =>
    zoneOf(deck, zone).flatMap((entry) => joinEntry(entry, cards.get(entry?.id)) ?? []);
  const icon = deck.featuredCard && cards.get(deck.featuredCard.id);
  return {
    ...deck,
    featuredCard: icon ? { ...deck.featuredCard, ...icon } : undefined,
    main: populate('main'),
    sb: populate('sb'),
    command: populate('command'),
    maybe: populate('maybe'),
  };
}

function joinEntry(entry: DeckCard, card: Card | undefined): PopulatedDeckCard | undefined {
  return card && { ...entry, ...card };
}

/** A population may be the entries of some populated list, whose quantities and details aren't ours. */
function withoutEntryFields(record: CardListCard): Card {
  if (!('quantity' in record || 'refId' in record || 'details' in record || 'zone' in record))
    return record;
  const { quantity, refId, details, zone, ...card } = record as CardListCard;
  return card;
}
