import { type Deck, isCardInZone, isCurrentCompanion, isSingletonDeck, zoneOf } from '#decks/core';

/**
 * Singleton formats have no sideboard but for the companion. Gives the two zones with everything
 * else moved to the ideas, or nothing if there is nothing to move.
 */
export function sideboardToIdeas(deck: Deck): Pick<Deck, 'sb' | 'maybe'> | undefined {
  if (!isSingletonDeck(deck)) return undefined;
  const [sideboard, ideas] = [zoneOf(deck, 'sb'), zoneOf(deck, 'maybe')];
  const companions = sideboard.filter((entry) => isCurrentCompanion(deck, entry));
  const moved = sideboard.filter((one) => !companions.includes(one) && !isCardInZone(ideas, one));
  return moved.length ? { sb: companions, maybe: [...ideas, ...moved] } : undefined;
}
