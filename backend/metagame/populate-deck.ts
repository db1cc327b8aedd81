import { ALL_ZONES, type Deck, zoneOf } from '#decks/core/pure';
import type { Catalogue } from '../catalogue/catalogue';

/** The deck with the card record in each of its entries, and in its featured card. */
export function populateDeck(deck: Deck, catalogue: Pick<Catalogue, 'byId'>): Deck {
  const withCard = <Ref extends { id: string }>(ref: Ref) => ({
    ...catalogue.byId(ref.id),
    ...ref,
  });
  return {
    ...deck,
    ...Object.fromEntries(ALL_ZONES.map((zone) => [zone, zoneOf(deck, zone).map(withCard)])),
    featuredCard: deck.featuredCard && withCard(deck.featuredCard),
  };
}
