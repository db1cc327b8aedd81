import type {
  PopulatedSimulatorCard,
  SimulatorCard,
  SimulatorRole,
  SimulatorZone,
} from '#simulator/core';

export type GridCard = PopulatedSimulatorCard & {
  /** On a card from another player's game: the only zones that it may be dropped in. */
  can_exist_in?: SimulatorZone[];
};

/** A tap, a press or a right click on a card or on its counters. */
export interface CardGesture {
  card: GridCard;
  zone: SimulatorZone;
}

export interface CardDrop {
  data: GridCard;
  from: SimulatorZone;
  to: SimulatorZone;
  /** The card's index in the grid that it came from. */
  source: number;
  /** Its index in the grid that it was dropped on. */
  target: number;
  /** The battlefield row that it was dropped on. */
  role?: SimulatorRole;
}

/** Tells the cards of one grid apart. The stack holds cards of several games, whose numbers repeat. */
export function cardKey({ simulatorId, controllerId, ownerId }: SimulatorCard): string {
  return `${simulatorId} ${controllerId ?? ''} ${ownerId ?? ''}`;
}
