import { buildCard, type CardFixture } from '#cards/core/testing';
import { createEmptyDeck, type PopulatedDeck, type PopulatedDeckCard } from '#decks/core';

/** The entries of a populated deck: one copy of each card unless it has a `quantity`. */
export function tableEntries(cards: readonly CardFixture[]): PopulatedDeckCard[] {
  return cards.map((card) => ({ quantity: 1, ...buildCard(card) }));
}

/** A populated deck of different creatures, named "Card 0" and so on. */
export function tableDeck(size = 60, fields: Partial<PopulatedDeck> = {}): PopulatedDeck {
  const main = tableEntries(
    Array.from({ length: size }, (_, at) => ({ name: `Card ${at}`, cmc: at % 6 })),
  );
  return createEmptyDeck({
    id: crypto.randomUUID(),
    name: 'Test Deck',
    format: 'modern',
    main,
    ...fields,
  }) as PopulatedDeck;
}
