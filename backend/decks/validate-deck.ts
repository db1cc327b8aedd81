import { isCompanion } from '#cards/core/pure';
import {
  type DeckFormat,
  type DeckViolation,
  FORMATS,
  FORMATS_LIST,
  getMaxQuantity,
  getZoneMaximum,
  getZoneMinimum,
  isCommanderFormat,
  isFormat,
  isLimitedFormat,
  isValidatedFormat,
} from '#decks/core/pure';
import {
  countCopies,
  type PlayedCard,
  type PlayedCards,
  violationOf,
  withCommanders,
} from './played-cards';
import { checkCommanders } from './check-commanders';

const TINY_MANA_VALUE = 3;

/** Maps a format to its key in a card's `legalities`, where the two differ. */
const LEGALITY_KEYS = new Map([
  [FORMATS.PENNY_DREADFUL, 'penny'],
  [FORMATS.TINY_LEADERS, FORMATS.COMMANDER.legalityname],
]);

/** How a deck breaks the rules of a format, by the same limits that the editor shows. */
export function validateDeck(deck: PlayedCards, value: string): DeckViolation[] {
  const format = FORMATS_LIST.find((known) => isFormat({ format: value }, known.value));
  if (!format || !isValidatedFormat(format.value)) return [];
  const isCommanded = isCommanderFormat(format.value);
  // Without a sideboard, the companion is a card beside the deck.
  const cards = isCommanded
    ? [...withCommanders(deck), ...deck.companion]
    : [...deck.main, ...deck.sb];
  const commanders = new Set(isCommanded ? deck.command.map(({ key }) => key) : []);
  return [
    ...checkSize(deck, format),
    ...checkCopies(cards, format),
    ...cards.flatMap((played) => {
      const problem = legalityProblem(played, format, commanders.has(played.key));
      return problem ? violationOf(played, `${played.name} ${problem}.`) : [];
    }),
    ...(isCommanded ? checkCommanders(deck, format) : []),
    ...checkCompanions(deck.companion),
  ];
}

function checkSize(deck: PlayedCards, { value, name }: DeckFormat): DeckViolation[] {
  const violations: DeckViolation[] = [];
  const isExact = isCommanderFormat(value);
  const needed = getZoneMinimum({ format: value }, 'main');
  const size = countCopies(isExact ? withCommanders(deck) : deck.main);
  if (isExact ? size !== needed : size < needed) {
    const message = `${name} needs ${isExact ? 'exactly' : 'at least'} ${needed} cards, and this deck has ${size}.`;
    violations.push({ zone: 'main', message });
  }
  // In limited play, all cards that stay out of the deck are its sideboard.
  const allowed = getZoneMaximum({ format: value }, 'sb');
  const beside = countCopies(deck.sb);
  if (!isExact && !isLimitedFormat(value) && beside > allowed) {
    const message = `A sideboard may have ${allowed} cards, and this one has ${beside}.`;
    violations.push({ zone: 'sb', message });
  }
  return violations;
}

function checkCopies(cards: PlayedCard[], format: DeckFormat): DeckViolation[] {
  if (isLimitedFormat(format.value)) return [];
  const totals = new Map<string, number>();
  for (const { key, quantity } of cards) totals.set(key, (totals.get(key) ?? 0) + quantity);
  return cards.flatMap((played) => {
    const isRestricted = legalityOf(played, format) === 'restricted';
    const limit = isRestricted ? 1 : getMaxQuantity({ format: format.value }, played.card);
    const total = totals.get(played.key) ?? 0;
    if (!played.card || limit < 0 || total <= limit) return [];
    const allowed = limit === 1 ? 'one copy' : `${limit} copies`;
    const message = `${format.name} allows ${allowed} of ${played.name}, and this deck has ${total}.`;
    return violationOf(played, message);
  });
}

/** The card's legality in the format; undefined if the catalogue doesn't list that format. */
function legalityOf({ card }: PlayedCard, format: DeckFormat) {
  return card?.legalities[LEGALITY_KEYS.get(format) ?? format.legalityname];
}

function legalityProblem(
  played: PlayedCard,
  format: DeckFormat,
  isCommander: boolean,
): string | undefined {
  if (!played.card) return 'is not in the card catalogue';
  const legality = legalityOf(played, format);
  if (legality === 'banned') return `is banned in ${format.name}`;
  // The legalities of this format are those of its commons, and its commanders are uncommons.
  if (format === FORMATS.PAUPER_COMMANDER && isCommander) return undefined;
  if (legality === 'not_legal') return `is not legal in ${format.name}`;
  if (format === FORMATS.TINY_LEADERS && played.card.cmc > TINY_MANA_VALUE) {
    return `has a mana value above ${TINY_MANA_VALUE}`;
  }
  return undefined;
}

/** Checks the companions themselves. Their deck-building conditions are not checked. */
function checkCompanions(companions: PlayedCard[]): DeckViolation[] {
  const violations = companions
    .filter(({ card }) => card && !isCompanion(card))
    .map((played) => violationOf(played, `${played.name} cannot be a companion.`));
  if (companions.length <= 1) return violations;
  return [{ zone: 'command', message: 'A deck may have one companion.' }, ...violations];
}
