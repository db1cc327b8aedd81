import type { CardLike } from '#cards/core/pure';
import type { Nil } from '#util';
import type { DeckViolation } from '../records';

/** The problems of a card in a zone ("all" for any); without a card, those that are no card's. */
export function getViolations(
  violations: readonly DeckViolation[] | Nil,
  zone: string | Nil,
  card?: CardLike | Nil,
): DeckViolation[] {
  return (violations ?? []).filter(
    (violation) =>
      (zone === 'all' || !violation.zone || violation.zone === zone) && concerns(violation, card),
  );
}

export function hasViolations(
  violations: readonly DeckViolation[] | Nil,
  zone: string | Nil,
  card?: CardLike | Nil,
): boolean {
  return getViolations(violations, zone, card).length > 0;
}

function concerns({ card: name, oracle_id }: DeckViolation, card: CardLike | Nil): boolean {
  if (!card || !name) return !card && !name;
  return (
    (!!oracle_id && oracle_id === card.oracle_id) ||
    name === card.quivane_name ||
    name === card.name
  );
}
