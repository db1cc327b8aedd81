import { countShared, type DeckBits, type PlayCounts } from './play-counts';

interface PairScore {
  oracleIds: string[];
  score: number;
}

export interface DeckScores {
  power: { score: number; explanation: { oracleId: string; score: number }[] };
  synergy: { score: number; explanation: PairScore[] };
}

interface PlayedCard {
  id: string;
  decks: DeckBits;
  count: number;
}

const MAX_POWER = 1000;
const MAX_SYNERGY = 500;
/** Pairs grow with the square of the cards, so a huge list is judged by its most played ones. */
const MAX_PAIRED_CARDS = 250;
const EXPLAINED_PAIRS = 40;
const EXPLAINED_PAIRS_PER_CARD = 5;

/**
 * Measures a deck against a pool of public decks.
 *
 * Power: a card scores the share of the decks that play it, out of 1000, and the deck the mean over
 * its copies.
 *
 * Synergy: a pair scores 500 × the decks that play both / (the decks that play either + 1). The 1
 * keeps a pair that is seen once below one that is seen often. The deck scores the mean over all its
 * pairs. Basic lands go with everything, so they form no pairs and explain neither score.
 */
export function scoreDeck(
  cards: readonly { oracle_id: string; quantity: number }[],
  pool: PlayCounts,
  isBasicLand: (oracleId: string) => boolean,
): DeckScores {
  const played = new Map(
    cards.map(({ oracle_id: id }): [string, PlayedCard] => {
      const decks = pool.decksWith(id);
      return [id, { id, decks, count: countShared(decks, decks) }];
    }),
  );
  const powerOf = (id: string) => (MAX_POWER * (played.get(id)?.count ?? 0)) / (pool.size || 1);
  const copies = sumOf(cards.map(({ quantity }) => quantity));
  const power = sumOf(cards.map(({ oracle_id, quantity }) => quantity * powerOf(oracle_id)));

  const spells = [...played.values()].filter(({ id }) => !isBasicLand(id));
  const known = spells.filter(({ count }) => count > 0).sort((a, b) => b.count - a.count);
  const pairs = scorePairs(known.slice(0, MAX_PAIRED_CARDS));
  const paired = Math.min(spells.length, MAX_PAIRED_CARDS);
  const pairCount = (paired * (paired - 1)) / 2;
  return {
    power: {
      score: Math.round(power / (copies || 1)),
      explanation: known.map(({ id }) => ({ oracleId: id, score: Math.round(powerOf(id)) })),
    },
    synergy: {
      score: Math.round(sumOf(pairs.map(({ score }) => score)) / (pairCount || 1)),
      explanation: bestOf(pairs),
    },
  };
}

function scorePairs(cards: readonly PlayedCard[]): PairScore[] {
  const pairs: PairScore[] = [];
  cards.forEach((a, index) => {
    for (const b of cards.slice(index + 1)) {
      const both = countShared(a.decks, b.decks);
      const either = a.count + b.count - both;
      const score = Math.round((MAX_SYNERGY * both) / (either + 1));
      if (both) pairs.push({ oracleIds: [a.id, b.id], score });
    }
  });
  return pairs;
}

/** The best pairs, with a limit per card, so that one staple doesn't fill the list. */
function bestOf(pairs: PairScore[]): PairScore[] {
  const uses = new Map<string, number>();
  const best: PairScore[] = [];
  for (const pair of pairs.sort((a, b) => b.score - a.score)) {
    if (pair.oracleIds.some((id) => uses.get(id) === EXPLAINED_PAIRS_PER_CARD)) continue;
    for (const id of pair.oracleIds) uses.set(id, (uses.get(id) ?? 0) + 1);
    if (best.push(pair) === EXPLAINED_PAIRS) break;
  }
  return best;
}

function sumOf(numbers: number[]): number {
  return numbers.reduce((sum, number) => sum + number, 0);
}
