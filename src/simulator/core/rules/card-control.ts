import { Arrays, type Nil } from '#util';
import {
  ALL_ZONES,
  type SimulationParticipant,
  type SimulatorCard,
  type SimulatorGameState,
  type SimulatorZone,
  stateOf,
} from '../records';

/** Whether the card is lent: it lies in its owner's game, and another participant controls it. */
export function isCardControllable(card: SimulatorCard | Nil): boolean {
  return !!card?.controllerId && !!card.ownerId && card.controllerId !== card.ownerId;
}

/** Whether the card is the borrower's copy of a lent card. */
export function isCardControlled(card: SimulatorCard | Nil): boolean {
  return !!card?.ownerId && !card.controllerId;
}

function isCopyOf(copy: SimulatorCard, card: SimulatorCard): boolean {
  return (
    !!copy.ownerId &&
    copy.ownerSimulatorId === card.simulatorId &&
    // Two lenders can have the same instance number, and one gives it again in the next deal.
    copy.ownerId === (card.ownerId || copy.ownerId) &&
    copy.ownerStateId === card.ownerStateId
  );
}

/** The borrower's copy of a lent card in the given game. */
export function findControlledInstance(
  state: Partial<SimulatorGameState> | Nil,
  card: SimulatorCard | Nil,
  options: { source?: SimulatorZone | readonly SimulatorZone[] } = {},
): SimulatorCard | undefined {
  if (!state || !card) return undefined;
  return Arrays.arrayify(options.source ?? ALL_ZONES)
    .flatMap((zone) => state[zone] ?? [])
    .find((copy) => isCopyOf(copy, card));
}

/** Whether the lent card has been taken up in the given game. */
export function isControlled(
  card: SimulatorCard | Nil,
  state: Partial<SimulatorGameState> | Nil,
): boolean {
  return !!card?.controllerId && !!findControlledInstance(state, card);
}

/**
 * Whether the borrower can still take up the card: a second tap may have done so meanwhile, or the
 * owner may have taken it back.
 */
export function isOffered(
  card: SimulatorCard,
  owner: SimulatorGameState | Nil,
  borrower: SimulatorGameState,
): boolean {
  const isLent = ({ simulatorId, ownerStateId }: SimulatorCard) =>
    simulatorId === card.simulatorId && ownerStateId === card.ownerStateId;
  return (!owner || owner.controlled.some(isLent)) && !findControlledInstance(borrower, card);
}

/** Whether the lent card lies at its owner's, since its borrower has no copy or has left the table. */
export function isAwaitingControl(
  card: SimulatorCard,
  participants: readonly SimulationParticipant[],
): boolean {
  return !isControlled(card, stateOf(participants.find(({ id }) => id === card.controllerId)));
}

/**
 * Makes a test for the borrower's copies of cards that are no longer lent to it: their owner has
 * taken them back, started anew or left the table.
 */
export function returnedBy(
  borrowerId: string,
  participants: readonly SimulationParticipant[],
): (copy: SimulatorCard) => boolean {
  const lent = participants
    .flatMap((one) => stateOf(one)?.controlled ?? [])
    .filter(({ controllerId }) => controllerId === borrowerId);
  return (copy) => copy.ownerSimulatorId != null && !lent.some((card) => isCopyOf(copy, card));
}

/** The original of a borrowed copy, while its owner lends it. */
export function findOriginal(
  copy: SimulatorCard,
  owner: SimulationParticipant | Nil,
): SimulatorCard | undefined {
  return stateOf(owner)?.controlled.find((card) => isCopyOf(copy, card));
}
