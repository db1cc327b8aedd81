/*
 * Paths of the life counter's icons; a die's file name spells its pips, so 6 gives "dice-six.svg".
 */
import { humanize } from './game/humanize';

export const COMMANDER_ICON = 'assets/img/simulator-icons/type-creature.svg';
export const MONARCH_ICON = 'assets/img/simulator-icons/icon-monarch.svg';

export function dieIconOf(pips: number): string {
  return `assets/img/life-counter/dice-${humanize(pips)}.svg`;
}
