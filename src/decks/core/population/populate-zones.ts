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
import { forDisplay } from '../stored-lists';

/** The deck with populated entries in its four zones. */
export type Populated<D extends DeckLike> = Omit<D, DeckZone> &
  Record<DeckZone, PopulatedDeckCard[]>;

export type CardTable = ReadonlyMap<string, Card>;

/** Indexes cards by printing id. Of two records of one printing, the later wins. */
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
  const populate = (zone: DeckZone) => {
    const entries = zoneOf(deck, zone);
    const found = entries.flatMap((entry) => joinEntry(entry, cards.get(entry?.id)) ?? []);
    return forDisplay(found, entries);
  };
  const icon = deck.featuredCard && cards.get(deck.featuredCard.id);
  const joined = {
    ...deck,
    featuredCard: icon ? { ...deck.featuredCard, ...icon } : undefined,
    main: populate('main'),
    sb: populate('sb'),
    command: populate('command'),
    maybe: populate('maybe'),
  };
  // Absent rather than undefined, which would clear the icon if the deck were written back.
  if (!icon) delete joined.featuredCard;
  return joined;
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
