import type { SimulatorPhase, SimulatorRole, SimulatorZone, ZoneTarget } from './constants';
import type { ReducedCard } from './reduced-deck';

/** One physical card or token. Its rules text and images stay in the deck's card record. */
export interface SimulatorCard {
  name: string;
  oracle_id: string;
  /** The instance number: unique within one deal, and used again in the next. */
  simulatorId: number;
  quantity: number;
  /** The angle at which the card lies, in degrees. */
  tilt?: number;
  role?: SimulatorRole;
  revealed?: boolean;
  faceDown?: boolean;
  /** Shows its second face. */
  flipped?: boolean;
  /** Tapped. */
  rotated?: boolean;
  counters?: number;
  /** Free text; "manifest" and "morph" mark the cards that were turned face down that way. */
  note?: string;
  /** Power and toughness written on the card, such as "2/2". */
  stats?: string;
  /** The participant and state ids of those who know the hidden card. */
  known?: string[];
  /** The owning participant of a lent card, and of the copy that its borrower holds. */
  ownerId?: string | null;
  /** On a borrower's copy, the instance number in the owner's game. */
  ownerSimulatorId?: number;
  /** The owner's deal, on a lent card and on its copy. Instance numbers repeat in the next deal. */
  ownerStateId?: string;
  controllerId?: string | null;
  /** The zones outside which a token ceases to exist. Absent or empty means all. */
  exists_in?: SimulatorZone[];
  /** When the card last changed zone or position. */
  moved?: string;
  selected?: boolean;
}

/** An instance joined with its card record, for display and rules. It is never changed in place. */
export type PopulatedSimulatorCard = ReducedCard & SimulatorCard;

export interface GamelogEntry {
  /** The line as all players may read it: a card that they can't see is "a card". */
  readonly message: string;
  /** The line with every name, for the player whose game it is. Absent if it is the same. */
  readonly full?: string;
  /** One of `OPS`, a caller's own name, or "Unknown". */
  readonly operation: string;
  readonly timestamp: string;
}

/** One participant's whole game. Index 0 of each zone is its top. */
export interface SimulatorGameState extends Record<SimulatorZone, SimulatorCard[]> {
  /** The deal: every reset and every mulligan makes a new id. */
  id: string;
  updated: string;
  /** Rises with each undo step, but not when a change merges into the step before. */
  version: number;
  /** The group of the last undo step. */
  operation: string;
  gamelog: GamelogEntry[];
  phase: SimulatorPhase;
  opts: {
    /** How many cards from the top of the library the player is looking at. */
    libraryVisibleCount: number;
    mulliganCount: number;
    other: unknown[];
    /** The card record of each kind of token made in this game. */
    tokens: ReducedCard[];
  };
  life: { total: number };
  /** Set on published copies. */
  checksum?: string;
}

export interface ZoneTransfer {
  from: SimulatorZone;
  to: SimulatorZone;
  card: SimulatorCard;
  index: number;
  target: ZoneTarget;
  /** "zone" after `move`, "position" after `moveToPosition`. */
  type: 'zone' | 'position';
}

/** An entry of the zone bar. */
export interface SimulatorZoneConfig {
  zone: SimulatorZone;
  name: string;
  layout?: 'grid';
  icon?: string;
  iconSrc?: string;
  startingSize?: number;
  overlap?: boolean;
}
