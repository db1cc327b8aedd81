import {
  isAwaitingControl,
  type PopulatedSimulatorCard,
  type SimulationParticipant,
  type SimulatorCard,
} from '#simulator/core';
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

  const waiting = participants.flatMap((part) =>
    (part.state?.controlled ?? [])
      .filter((card) => part.id === actingId || card.controllerId === actingId)
      .filter((card) => isAwaitingControl(card, participants))
      .flatMap((card) =>
        completed(card, part, {
          // A game that was hosted has its owner under another id by now.
          ownerId: part.id,
          can_exist_in: card.controllerId === actingId ? ['battlefield'] : [],
        }),
      ),
  );
  return [...Sort.asc([...own, ...spells], 'moved'), ...Sort.asc(waiting, 'moved')];
}
