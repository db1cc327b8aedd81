import { type CardLike, getName } from '#cards/core';
import type { Nil } from '#util';
import { spokenName } from '../name';

/**
 * Labels a minus or plus button, such as "Decrease quantity of Opt: 2". The card is named because
 * the button may stand before its name, where it would seem to belong to the card before.
 */
export function stepLabel(
  step: 'Decrease' | 'Increase',
  card: CardLike | string | Nil,
  count: number | string | null,
): string {
  const isNamed = getName(card, { default: false });
  return `${step} quantity${isNamed ? ` of ${spokenName(card)}` : ''}: ${count ?? 0}`;
}
