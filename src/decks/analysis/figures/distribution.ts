import type { CardFace, CardLike } from '#cards/core/pure';
import { formatTagNames } from '#decks/core/pure';
import { type Nil, Numbers, Strings } from '#util';

/** The cards that carry one keyword, tag or type. */
export interface DistributionRow<Entry extends CardLike = CardLike> {
  /** With only its first letter in upper case: "Time travel". */
  key: string;
  count: number;
  /** The mean mana value, to two decimals. */
  average: number;
  /** Exactly the entries that `count` counts. */
  cards: Entry[];
}

export type DistributionKind = 'keywords' | 'tags' | 'types' | 'supertypes' | 'subtypes';

/** Something with a mana value and some words: a whole card, or one of its faces. */
type Carrier = Pick<CardFace, 'cmc'> & { words: readonly string[] | Nil };

/**
 * One row for each value, ordered by key. A card counts once for a value, but weighs on the average
 * with each face that has it.
 */
export function distributionOf<Entry extends CardLike>(
  cards: readonly Entry[],
  kind: DistributionKind,
): DistributionRow<Entry>[] {
  const tallies = new Map<string, { cards: Entry[]; count: number; sum: number; weight: number }>();
  for (const card of cards) {
    const copies = Numbers.ensureInteger(card.quantity, 1);
    for (const { words, cmc } of carriersOf(card, kind)) {
      for (const key of new Set(words?.map((word) => word.trim().toLowerCase()))) {
        const tally = tallies.get(key) ?? { cards: [], count: 0, sum: 0, weight: 0 };
        tallies.set(key, tally);
        tally.sum += Numbers.ensureInteger(cmc) * copies;
        tally.weight += copies;
        if (tally.cards.at(-1) === card) continue;
        tally.cards.push(card);
        tally.count += copies;
      }
    }
  }
  return [...tallies]
    .filter(([key]) => key)
    .map(([key, { cards, count, sum, weight }]) => ({
      key: Strings.capitalizeFirst(key),
      count,
      average: Numbers.round(sum / (weight || 1), 2),
      cards,
    }))
    .sort((a, b) => (a.key < b.key ? -1 : 1));
}

function carriersOf(card: CardLike, kind: DistributionKind): Carrier[] {
  if (kind === 'keywords') return [{ cmc: card.cmc, words: card.keywords }];
  if (kind === 'tags') return [{ cmc: card.cmc, words: formatTagNames(card.details?.tags) }];
  return (card.card_faces ?? []).map((face) => ({ cmc: face.cmc, words: face[kind] }));
}
