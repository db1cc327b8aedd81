import type { MetagameArchetype } from '#metagame/core/pure';

const DOMINANT_SHARE = 0.2;

/** The names or oracle ids of the cards that more than one archetype in five plays. */
export function dominantCards(
  archetypes: readonly MetagameArchetype[],
  key: 'name' | 'oracle_id',
): ReadonlySet<string | undefined> {
  const entries = archetypes.flatMap(({ cards }) => cards ?? []);
  return new Set(
    [...Map.groupBy(entries, (card) => card[key])]
      .filter(([, { length }]) => length / archetypes.length > DOMINANT_SHARE)
      .map(([value]) => value),
  );
}
