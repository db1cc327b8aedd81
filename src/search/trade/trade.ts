import type { Listed } from '#collection/core';

/** One side of a trade. Its cards are those of a binder that never leaves the device. */
export interface TradeParticipant {
  source: 'user';
  /** The user who was signed in when the trade was made, if any. */
  sourceId?: string;
  target: 'binder';
  /** The id of the side's binder. */
  targetId: string;
}

export interface Trade {
  id: string;
  /** The giving side, then the receiving side. */
  participants: TradeParticipant[];
}

export type TradeEntry = Listed;

export const TRADE_SIDES = ['Giving', 'Receiving'] as const;

/** A position in `participants`. */
export type TradeSide = 0 | 1;
