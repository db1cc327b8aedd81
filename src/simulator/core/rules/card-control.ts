import { Arrays, type Nil } from '#util';
import {
  ALL_ZONES,
  type SimulatorCard,
  type SimulatorGameState,
  type SimulatorZone,
} from '../records';

/** Whether the card is lent: it lies in its owner's game, and another participant controls it. */
export function isCardControllable(card: SimulatorCard | Nil): boolean {
  return !!card?.controllerId && !!card.ownerId && card.controllerId !== card.ownerId;
}

/** Whether the card is the borrower's copy of a lent card. */
export function isCardControlled(card: SimulatorCard | Nil): boolean {
  return !!card?.ownerId && !card.controllerId;
}

/** The borrower's copy of a lent card in the given game. */
export function findControlledInstance(
  state: Partial<SimulatorGameState> | Nil,
  card: SimulatorCard | Nil,
  options: { source?: SimulatorZone | readonly SimulatorZone[] } = {},
): SimulatorCard | undefined {
  if (!state || !card) return undefined;
  // Two lenders can have the same instance number, so the owner has to match where it is known.
  const isCopy = ({ ownerId, ownerSimulatorId }: SimulatorCard) =>
    !!ownerId && ownerSimulatorId === card.simulatorId && ownerId === (card.ownerId || ownerId);
  return Arrays.arrayify(options.source ?? ALL_ZONES)
    .flatMap((zone) => state[zone] ?? [])
    .find(isCopy);
}

/** Whether the lent card has been taken up in the given game. */
export function isControlled(
  card: SimulatorCard | Nil,
  state: Partial<SimulatorGameState> | Nil,
): boolean {
  return !!card?.controllerId && !!findControlledInstance(state, card);
}
