// What is read of the messages that Arena's rules engine (GRE) sends to the game client.

export interface GreMessage {
  connectResp?: { deckMessage?: { deckCards?: number[]; sideboardCards?: number[] } };
  declareAttackersReq?: { attackers?: Attacker[] };
  gameStateMessage?: GameStateMessage;
}

export interface DamageRecipient {
  type?: string;
  playerSystemSeatId?: number;
}

export interface Attacker {
  attackerInstanceId: number;
  selectedDamageRecipient?: DamageRecipient;
  legalDamageRecipients?: DamageRecipient[];
}

export interface GameStateMessage {
  gameInfo?: GameInfo;
  turnInfo?: TurnInfo;
  annotations?: Annotation[];
  zones?: Zone[];
  gameObjects?: GameObjectFields[];
  diffDeletedInstanceIds?: number[];
  players?: { controllerSeatId: number; lifeTotal?: number }[];
  mulliganedHands?: { grpId: number }[][];
}

export interface GameResult {
  scope?: string;
  result?: string;
  winningTeamId?: number;
  reason?: string;
}

export interface GameInfo {
  stage?: string;
  matchWinCondition?: string;
  matchState?: string;
  gameNumber?: number;
  matchID?: string;
  results?: GameResult[];
}

export interface TurnInfo {
  turnNumber?: number;
  activePlayer?: number;
  phase?: string;
  step?: string;
  priorityPlayer?: number;
  decisionPlayer?: number;
}

/** Such as `{ key: "damage", type: "KeyValuePairValueType_int32", valueInt32: [3] }`. */
export type AnnotationDetail = { key: string; type?: string } & Record<string, unknown>;

export interface Annotation {
  type?: string[];
  affectorId?: number;
  affectedIds?: number[];
  details?: AnnotationDetail[];
}

export interface Zone {
  zoneId: number;
  /** Such as "ZoneType_Library". */
  type: string;
  /** Absent for a shared zone. */
  ownerSeatId?: number;
  objectInstanceIds?: number[];
}

export interface GameObjectFields {
  instanceId: number;
  /** The id of the card or ability in the card database. */
  grpId?: number;
  type?: string;
  zoneId?: number;
  ownerSeatId?: number;
  controllerSeatId?: number;
  cardTypes?: string[];
  subtypes?: string[];
  isCopy?: boolean;
  /** The card that an ability comes from. */
  objectSourceGrpId?: number;
}
