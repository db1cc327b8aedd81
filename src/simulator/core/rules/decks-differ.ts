import type { ReducedDeck } from '../records';

const DEALT_ZONES = ['main', 'sb', 'command', 'other'] as const;

/** How many copies of each printing a zone holds, by the printing's id. */
function copiesIn(deck: ReducedDeck, zone: (typeof DEALT_ZONES)[number]): Map<string, number> {
  const copies = new Map<string, number>();
  for (const { id, quantity } of deck[zone] ?? []) copies.set(id, (copies.get(id) ?? 0) + quantity);
  return copies;
}

/** Whether a game would be dealt otherwise from the one than from the other. */
export function decksDiffer(a: ReducedDeck, b: ReducedDeck): boolean {
  if (a.format !== b.format) return true;
  return DEALT_ZONES.some((zone) => {
    const [ours, theirs] = [copiesIn(a, zone), copiesIn(b, zone)];
    return ours.size !== theirs.size || [...ours].some(([id, n]) => theirs.get(id) !== n);
  });
}
