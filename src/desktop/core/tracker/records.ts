import type { ArenaPlayerStats, NewDeck } from '#decks/core/pure';

/** One event that the desktop shell has read from Arena's log. */
export interface ArenaLogEvent<Payload = unknown> {
  /** Such as "user.collection" or "event.match-created". */
  type: string;
  payload?: Payload;
  timestamp?: { date?: string };
  number?: number;
  label?: string;
}

/** A line of a deck list. `arena_id` is the `grpId` of the rules engine. */
export interface ArenaCardEntry {
  arena_id: number;
  quantity: number;
  name?: string;
  set_code?: string;
  collector_number?: string;
  /** Copies left in the library. In a draft pack: copies owned, minus 4. */
  remaining?: number;
  /** The chance that the next draw is this card. */
  percent?: number;
}

export interface ArenaDeck extends Omit<NewDeck, 'main' | 'sb' | 'command' | 'featuredCard'> {
  main: ArenaCardEntry[];
  sb: ArenaCardEntry[];
  command: ArenaCardEntry[];
  featuredCard?: ArenaCardEntry;
}

/** A queue, draft or direct challenge. Further fields are saved as they came. */
export interface ArenaEvent {
  /** A UUID, or "DirectGame". */
  id: string;
  name?: string;
  deck: ArenaDeck;
  cardPool: ArenaCardEntry[];
  state?: string;
}

export interface ArenaMatchPlayer {
  /** The screen name, "#" and a number. */
  playerName: string;
  systemSeatId: number;
  userId?: string;
}

export interface ArenaDraftPick {
  packCards?: ArenaCardEntry[];
  pickedCards?: ArenaCardEntry[];
  pickedCard?: ArenaCardEntry;
  recorded?: string;
  eventId?: string;
  eventName?: string;
  arenaUserId?: string;
}

export interface ArenaGamePlayerRecord {
  cardsSeen: ArenaCardEntry[];
  /** -1 for the opponent. */
  mulligans: number;
  /** Seconds. */
  timeInPriority?: number;
  seat: number;
  sideboardChanges?: ArenaCardEntry[];
}

export interface ArenaGameRecord {
  /** Seconds. */
  duration: number;
  number?: number;
  started?: Date;
  turns: number;
  winner?: string;
  /** By player name. */
  players: Record<string, ArenaGamePlayerRecord>;
}

export interface ArenaMatchSide {
  name?: string;
  rank?: string;
  tier?: number;
  id?: string;
  seat: number;
  deck: ArenaDeck;
}

export interface ArenaMatchRecord {
  id?: string;
  /** Seconds. */
  duration: number;
  format?: string;
  opponent?: ArenaMatchSide;
  player?: ArenaMatchSide;
  eventId?: string;
  started: Date | string;
  bestOf?: number;
  replays?: unknown[];
}

export interface OverlayActionRequest {
  collapse?: boolean;
  /** Milliseconds. */
  collapseTimeout?: number;
  seat?: number;
  highlightIds?: number[];
}

export interface OverlayListOptions {
  labels?: boolean;
  labelsOnly?: boolean;
  collapse?: boolean;
  highlightIds?: number[];
}

/** The calls by which the tracker drives the overlay. */
export interface OverlayControls {
  requestOverlayAction(request: OverlayActionRequest): void;
  resetOverlay(): void;
  showOverlay(show: boolean): void;
  setPinned(options: { pinned: boolean; seat?: number }): void;
  setDraftPackCards(
    picked: ArenaCardEntry[] | undefined,
    pack: ArenaCardEntry[] | undefined,
    options: OverlayListOptions,
  ): void;
}

/** Where the tracker hands what was played. `account` is the Arena account that the log last named. */
export interface TrackerStorage {
  saveEvent(event: ArenaEvent, account?: string): Promise<unknown>;
  saveDraftPick(event: ArenaEvent, pick: ArenaDraftPick, account?: string): Promise<unknown>;
  saveGame(
    eventId: string,
    matchId: string,
    game: ArenaGameRecord,
    account?: string,
  ): Promise<unknown>;
  saveMatch(eventId: string, match: ArenaMatchRecord, account?: string): Promise<unknown>;
  getUserRank(): Promise<ArenaPlayerStats | undefined>;
}

/** The account id of a "user.account" event, such as "Ada#12345". */
export function accountOf({ type, payload }: ArenaLogEvent): string | undefined {
  const { name, code } = (payload ?? {}) as { name?: string; code?: string | number };
  return type === 'user.account' && name && code != null ? `${name}#${code}` : undefined;
}
