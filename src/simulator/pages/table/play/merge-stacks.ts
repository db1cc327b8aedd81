import type { PopulatedSimulatorCard, SimulationParticipant, SimulatorCard } from '#simulator/core';
import { Sort } from '#util';
import type { GridCard } from '../grid/grid-events';

export interface StackSources {
  actingId: string;
  /** The stack of the board on screen. */
  own: readonly PopulatedSimulatorCard[];
  participants: readonly SimulationParticipant[];
  /** Completes a card from its participant's deck and tokens; nothing if they lack it. */
  populate(
    card: SimulatorCard,
    participant: SimulationParticipant,
  ): PopulatedSimulatorCard | undefined;
}

/** All players' spells in the order cast, followed by the lent cards that nobody has taken yet. */
export function mergeStacks({ actingId, own, participants, populate }: StackSources): GridCard[] {
  const completed = (card: SimulatorCard, from: SimulationParticipant, more: Partial<GridCard>) => {
    const populated = populate(card, from);
    return populated ? [{ ...populated, ...more }] : [];
  };
  const spells = participants
    .filter(({ id }) => id !== actingId)
    .flatMap((part) =>
      (part.state?.stack ?? []).flatMap((card) => completed(card, part, { controllerId: part.id })),
    );

  const copies = participants.flatMap(({ state }) => state?.battlefield ?? []);
  const isTaken = ({ simulatorId, ownerId }: SimulatorCard) =>
    copies.some((copy) => copy.ownerSimulatorId === simulatorId && copy.ownerId === ownerId);
  const waiting = participants.flatMap((part) =>
    (part.state?.controlled ?? [])
      .filter((card) => (part.id === actingId || card.controllerId === actingId) && !isTaken(card))
      .flatMap((card) =>
        completed(card, part, {
          can_exist_in: card.controllerId === actingId ? ['battlefield'] : [],
        }),
      ),
  );
  return [...Sort.asc([...own, ...spells], 'moved'), ...Sort.asc(waiting, 'moved')];
}
