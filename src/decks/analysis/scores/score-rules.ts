import type { Card, CardLike, CardSynergy, PowerSynergyScores } from '#cards/core';
import { type DeckLike, getCombinedZones, getNonTokenCards, PLAYED_ZONES } from '#decks/core';
import { md5, Numbers } from '#util';

/** A row of the power list or of the combination list. */
export type DeckScoreEntry = CardSynergy;

/** All that the back end's figures depend on, taken from one state of a deck. */
export interface ScoredDeck {
  id: string;
  formats: string[];
  /** The first entry of each card. */
  cards: { oracle_id: string; quantity: number }[];
  /** One for each entry, sorted. */
  oracleIds: string[];
}

type Phrases = readonly (readonly [below: number, phrase: string])[];

const LIST_LENGTH = 20;
const COMBINATIONS_PER_CARD = 5;

const UNIQUENESS_PHRASES: Phrases = [
  [10, 'is very similar to'],
  [20, 'is somewhat similar to'],
  [50, 'differs slightly from'],
  [90, 'differs moderately from'],
  [Infinity, 'differs significantly from'],
];

const POWER_PHRASES: Phrases = [
  [300, 'uses mostly under-played cards'],
  [600, 'uses many under-played cards'],
  [900, 'uses a mix of common & under-played cards'],
  [1200, 'uses some commonly played cards'],
  [1700, 'uses many commonly played cards'],
  [Infinity, 'uses almost entirely commonly played cards'],
];

const SYNERGY_PHRASES: Phrases = [
  [200, 'in combinations that are mostly unique'],
  [300, 'in combinations that are infrequently seen together'],
  [400, 'in combinations that are less frequently seen together'],
  [600, 'in combinations that are sometimes seen together'],
  [900, 'in combinations that are very frequently seen together'],
  [Infinity, 'in combinations that are almost always seen together'],
];

/** The main deck and the sideboard of a populated deck, without tokens. */
export function toScoredDeck(deck: DeckLike & { id: string }): ScoredDeck {
  const entries = getNonTokenCards(getCombinedZones(deck, { zones: PLAYED_ZONES }));
  const firsts = new Map<string, number>();
  for (const { oracle_id, quantity } of entries) {
    if (!firsts.has(oracle_id)) firsts.set(oracle_id, quantity);
  }
  return {
    id: deck.id,
    formats: deck.format ? [deck.format] : [],
    cards: [...firsts].map(([oracle_id, quantity]) => ({ oracle_id, quantity })),
    oracleIds: entries.map(({ oracle_id }) => oracle_id).sort(),
  };
}

/** Changes with the cards, their quantities and the format, and not with the order of the entries. */
export function scoresChecksum({ oracleIds, cards, formats }: ScoredDeck): string {
  const copies = cards.map(({ oracle_id, quantity }) => `${oracle_id}:${quantity}`).sort();
  return md5([...oracleIds, ...copies, ...formats].join(','));
}

/** How far the synergy is from the power, in percent of the power. It can exceed 100. */
export function uniquenessOf(scores: PowerSynergyScores): number {
  const synergy = Numbers.ensureInteger(scores.synergy?.score, 1) || 1;
  const power = Numbers.ensureInteger(scores.power?.score, 1) || synergy;
  return Math.round((100 * Math.abs(power - synergy)) / power);
}

export function explainScores(scores: PowerSynergyScores): string {
  const phrase = (phrases: Phrases, value = 0) => phrases.find(([below]) => value < below)?.[1];
  const likeness = phrase(UNIQUENESS_PHRASES, uniquenessOf(scores));
  const power = phrase(POWER_PHRASES, scores.power?.score);
  const synergy = phrase(SYNERGY_PHRASES, scores.synergy?.score);
  return `This deck ${likeness} others with similar themes. It ${power} ${synergy}.`;
}

export function powerList(scores: PowerSynergyScores, cards: readonly Card[]): DeckScoreEntry[] {
  const records = scores.power?.explanation ?? [];
  const singles = records.map(({ oracleId, score }) => ({ oracleIds: [oracleId], score }));
  return rankedEntries(singles, cards).slice(0, LIST_LENGTH);
}

export function combinationList(scores: PowerSynergyScores, cards: readonly Card[]) {
  const uses = new Map<string, number>();
  const kept = rankedEntries(scores.synergy?.explanation ?? [], cards).filter(({ oracle_ids }) => {
    if (oracle_ids.some((id) => uses.get(id) === COMBINATIONS_PER_CARD)) return false;
    for (const id of oracle_ids) uses.set(id, (uses.get(id) ?? 0) + 1);
    return true;
  });
  return kept.slice(0, LIST_LENGTH);
}

/** Best first. Stored scores may name cards that have left the deck; those rows are dropped. */
function rankedEntries(
  records: readonly { oracleIds: string[]; score?: number }[],
  cards: readonly (Card & CardLike)[],
): DeckScoreEntry[] {
  const byOracleId = new Map(cards.map((card) => [card.oracle_id, card]));
  const rank = ({ score }: { score?: number }) => score ?? -Number.MAX_VALUE;
  return [...records]
    .sort((a, b) => rank(b) - rank(a))
    .map(({ oracleIds, score }) => ({
      oracle_ids: oracleIds,
      score: score ?? 0,
      cards: oracleIds.flatMap((id) => byOracleId.get(id) ?? []),
    }))
    .filter((entry) => entry.cards.length === entry.oracle_ids.length);
}
