import { type Deck, zoneOf } from '../records';
import { isCurrentCompanion } from './command-zone';
import { hasSideboard } from './deck-formats';
import { isCardInZone } from './zone-lookups';

/**
 * Singleton formats have no sideboard but for the companion. Gives the two zones with everything
 * else moved to the ideas, or nothing if there is nothing to move.
 */
export function sideboardToIdeas(deck: Deck): Pick<Deck, 'sb' | 'maybe'> | undefined {
  if (hasSideboard(deck)) return undefined;
  const [sideboard, ideas] = [zoneOf(deck, 'sb'), zoneOf(deck, 'maybe')];
  const companions = sideboard.filter((entry) => isCurrentCompanion(deck, entry));
  const moved = sideboard.filter((one) => !companions.includes(one) && !isCardInZone(ideas, one));
  return moved.length ? { sb: companions, maybe: [...ideas, ...moved] } : undefined;
}
