import type { CardListCard } from '#cards/core/pure';
import { createEmptyDeck, type Deck, type DeckCard, type PopulatedDeckCard } from '../records';

const SAVED_AT = '2024-01-01T00:00:00.000Z';

/**
 * A stored entry. Its ids follow from the name as those of `buildCard` do: `buildEntry('Shock', 4)`
 * has the `id` "shock", the `oracle_id` "oracle-shock" and the `refId` "ref-shock".
 */
export function buildEntry(name: string, quantity = 1, fields: Partial<DeckCard> = {}): DeckCard {
  const slug = name.toLowerCase().replace(/\W+/g, '-');
  return {
    id: slug,
    oracle_id: `oracle-${slug}`,
    refId: `ref-${fields.id ?? slug}`,
    quantity,
    ...fields,
  };
}

/** The entry of a card, as it stands in a populated deck. */
export function buildPopulatedEntry(
  card: CardListCard,
  quantity = 1,
  fields: Partial<DeckCard> = {},
): PopulatedDeckCard {
  return { ...card, refId: `ref-${card.id}`, quantity, ...fields };
}

/** A modern deck that has never been saved. Given populated entries, it is a populated deck. */
export function buildDeck<Entry extends DeckCard = DeckCard>(
  fields: Partial<Deck<Entry>> = {},
): Deck<Entry> {
  const defaults = {
    id: 'deck',
    name: 'Test Deck',
    format: 'modern',
    created: SAVED_AT,
    updated: SAVED_AT,
  };
  return createEmptyDeck({ ...defaults, ...fields }) as Deck<Entry>;
}

/** A deck as the back end gives it after its owner's first save. */
export function buildSavedDeck(ownerId: string, fields: Partial<Deck> = {}): Deck {
  return buildDeck({ source: 'user', sourceId: ownerId, version: 1, ...fields });
}
