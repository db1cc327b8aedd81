import { Uuids } from '#util';
import { ALL_ZONES, type Deck, type DeckCard, type DeckLike, zoneOf } from '../records';
import { FORMATS } from '../rules';

const FORMER_BRAWL = 'historic brawl';

/** The fields that a deck from an earlier version needs rewritten before it is edited, if any. */
export function repairsOf(deck: Deck): DeckLike | undefined {
  const repairs: DeckLike = deck.format === FORMER_BRAWL ? { format: FORMATS.BRAWL.value } : {};
  for (const zone of ALL_ZONES) {
    const entries = zoneOf(deck, zone);
    const repaired = withDistinctRefIds(entries);
    if (repaired.some((entry, index) => entry !== entries[index])) repairs[zone] = repaired;
  }
  return Object.keys(repairs).length ? repairs : undefined;
}

/** Edits address an entry by its `refId`, so two that shared one would change together. */
function withDistinctRefIds(entries: readonly DeckCard[]): DeckCard[] {
  const taken = new Set<string>();
  return entries.map((entry) => {
    if (!entry) return entry;
    const wanted = entry.refId || entry.id;
    const refId = wanted && !taken.has(wanted) ? wanted : Uuids.generateUUID();
    taken.add(refId);
    return refId === entry.refId ? entry : { ...entry, refId };
  });
}
