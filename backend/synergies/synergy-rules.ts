import type { Synergy } from './ratings';

export interface SynergyFilter {
  /** The card whose synergies are wanted. */
  subject?: string;
  /** A synergy needs one of these cards, or with `strict` only these beside the subject. */
  among?: string[];
  strict?: boolean;
  /** A synergy may have none of these. */
  without?: string[];
  /** A synergy needs one of these, if any are given. */
  required?: string[];
}

export function filterSynergies(synergies: Synergy[], filter: SynergyFilter): Synergy[] {
  const { subject, strict } = filter;
  const [among, without, required] = [
    new Set(filter.among),
    new Set(filter.without),
    new Set(filter.required),
  ];
  return synergies.filter(({ oracle_ids }) => {
    const partners = oracle_ids.filter((id) => id !== subject);
    const isAmong = strict
      ? !filter.among || partners.every((id) => among.has(id))
      : !among.size || partners.some((id) => among.has(id));
    return (
      isAmong &&
      (!subject || oracle_ids.includes(subject)) &&
      !oracle_ids.some((id) => without.has(id)) &&
      (!required.size || oracle_ids.some((id) => required.has(id)))
    );
  });
}

/**
 * Cards to play with the given ones, best first. A card earns a point for each given card that it
 * shares a stored deck with, and the score of each synergy that it shares with one of them.
 */
export function recommend(
  oracleIds: string[],
  decks: readonly ReadonlySet<string>[],
  synergies: Synergy[],
): string[] {
  const given = new Set(oracleIds);
  const points = new Map<string, number>();
  const award = (cards: string[], amount: number) => {
    for (const id of cards) if (!given.has(id)) points.set(id, (points.get(id) ?? 0) + amount);
  };
  for (const deck of decks) {
    const cards = [...deck];
    award(cards, cards.filter((id) => given.has(id)).length);
  }
  for (const { oracle_ids, score } of synergies) {
    if (oracle_ids.some((id) => given.has(id))) award(oracle_ids, score);
  }
  return [...points]
    .filter(([, score]) => score > 0)
    .sort(([, a], [, b]) => b - a)
    .map(([id]) => id);
}
