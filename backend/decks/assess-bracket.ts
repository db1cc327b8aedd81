import { BRACKETS, BRACKETS_LIST, type DeckBracket } from '#decks/core/pure';
import { BRACKET_TAGS } from '../catalogue/bracket-tags';
import { countCopies, type PlayedCards, violationOf, withCommanders } from './played-cards';

/**
 * The copies of each kind of card that tiers 1, 2 and 3 allow; tiers 4 and 5 allow any number.
 * Counted are the main deck, the commanders and the companion. Combinations of cards are not.
 *
 * A deck is measured against the tier that its owner chose, or else put into the lowest of the
 * tiers 2 to 4 whose limits it keeps. Tiers 1 and 5 are a matter of intent, which no list shows.
 */
const CRITERIA = [
  { tag: BRACKET_TAGS.gameChanger, label: 'game changers', limits: [0, 0, 3] },
  { tag: BRACKET_TAGS.massLandDenial, label: 'mass land denial cards', limits: [0, 0, 0] },
  { tag: BRACKET_TAGS.extraTurn, label: 'extra turn cards', limits: [0, 2, 3] },
  { tag: BRACKET_TAGS.tutor, label: 'tutors', limits: [3, 3, Infinity] },
];

const DETECTED = [BRACKETS.CORE, BRACKETS.UPGRADED];

export function assessBracket(deck: PlayedCards, chosenTier: number): DeckBracket {
  const played = [...withCommanders(deck), ...deck.companion];
  const counts = CRITERIA.map(({ tag, label, limits }) => {
    const cards = played.filter(({ card }) => card?.tags?.some(({ id }) => id === tag.id));
    const limitIn = ({ tier }: DeckBracket) => limits[tier - 1] ?? Infinity;
    return { key: tag.id, label, cards, total: countCopies(cards), limitIn };
  });
  const detected =
    DETECTED.find((bracket) => counts.every(({ total, limitIn }) => total <= limitIn(bracket))) ??
    BRACKETS.OPTIMIZED;
  const bracket = (chosenTier && BRACKETS_LIST[chosenTier]) || detected;

  const results = counts.map((count) => {
    const limit = count.limitIn(bracket);
    return { ...count, rule: ruleOf(limit, count.label), pass: count.total <= limit };
  });
  const byKey = <Value>(valueOf: (result: (typeof results)[number]) => Value) =>
    Object.fromEntries(results.map((result) => [result.key, valueOf(result)]));
  const found = results
    .filter(({ total }) => total)
    .map(({ label, total }) => `${label}: ${total}`);
  return {
    ...bracket,
    explanation: `By its cards this deck is ${detected.name} (${found.join(', ') || 'none raises its bracket'}).`,
    criteria: results.map(({ key, rule, pass }) => ({ key, rule, pass })),
    rules: byKey(({ rule }) => rule),
    totals: byKey(({ total }) => total),
    breakdown: byKey(({ cards }) =>
      cards.map(({ card, name, quantity }) => ({
        id: card?.id,
        oracle_id: card?.oracle_id,
        name,
        quantity,
      })),
    ),
    violations: results.flatMap(({ pass, cards, rule }) =>
      pass ? [] : cards.map((card) => violationOf(card, `Bracket ${bracket.tier}: ${rule}.`)),
    ),
  };
}

function ruleOf(limit: number, label: string): string {
  if (limit === Infinity) return `Any number of ${label}`;
  return limit ? `Up to ${limit} ${label}` : `No ${label}`;
}
