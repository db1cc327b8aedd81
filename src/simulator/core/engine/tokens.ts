/*
 * Puts tokens into a zone and looks up the token records that the game has kept. `addTokens` first
 * builds the cards with fresh ids, then calls `game.next`, and only after that changes zones and
 * `opts.tokens`, logs and publishes. The lookups read the same `opts.tokens`.
 */
import type { CardLike } from '#cards/core';
import { type Nil, Numbers } from '#util';
import {
  ALL_ZONES,
  MAX_COPIES,
  type ReducedCard,
  type SimulatorCard,
  type SimulatorRole,
  type SimulatorZone,
} from '../records';
import { applyTilt, getReducedCard, getSimulatorCard } from '../rules';
import type { Game } from './game';

export interface TokenOptions {
  quantity?: number;
  /** The battlefield unless given. */
  zone?: SimulatorZone;
  /** The undo group. */
  group?: string;
  role?: SimulatorRole;
  /** With `ownerSimulatorId`, makes the token a borrower's copy of a lent card. */
  ownerId?: string | Nil;
  ownerSimulatorId?: number;
  ownerStateId?: string;
  /** What else the token has from the start. */
  marks?: Partial<SimulatorCard>;
  /** The zones in which the token can exist; by default the one it is made in. */
  existsIn?: readonly SimulatorZone[];
  /** Leaves out the log line. */
  silent?: boolean;
}

/**
 * One above the highest id in any zone: ids 0, 4 and 2 give 5, and an empty table gives 0. Nothing
 * is reserved, so several new cards must count on from it themselves.
 */
export function getNextSimulatorId(game: Game): number {
  const cards = ALL_ZONES.flatMap((zone) => game.zone(zone));
  return cards.reduce((next, { simulatorId }) => Math.max(next, simulatorId + 1), 0);
}

export function getToken(game: Game, oracleId: string | Nil): ReducedCard | undefined {
  return game.current.opts.tokens.find(({ oracle_id }) => !!oracleId && oracle_id === oracleId);
}

export function getTokenByName(game: Game, name: string | Nil): ReducedCard | undefined {
  return game.current.opts.tokens.find((token) => !!name && token.name === name);
}

export function addTokens(
  game: Game,
  record: CardLike | Nil,
  options: TokenOptions = {},
): SimulatorCard[] {
  if (!record) return [];
  const { zone = 'battlefield', group, role, existsIn } = options;
  const { ownerId, ownerSimulatorId, ownerStateId } = options;
  const first = getNextSimulatorId(game);
  // Compared with `null` because 0 is a valid id, being the first one given out. Half an owner is
  // dropped altogether.
  const owner =
    ownerId && ownerSimulatorId != null ? { ownerId, ownerSimulatorId, ownerStateId } : {};
  const length = Math.min(Numbers.ensureInteger(options.quantity, 1), MAX_COPIES);
  // Later entries win: `marks` may override the id or the owner, but neither `exists_in` nor
  // `role`.
  const tokens = Array.from({ length }, (_, copy): SimulatorCard => ({
    ...getSimulatorCard(record),
    simulatorId: first + copy,
    quantity: 1,
    ...owner,
    ...options.marks,
    exists_in: existsIn?.length ? [...existsIn] : [zone],
    role,
  }));
  // Ends before `game.next`, so a request for no tokens leaves no undo step.
  if (!tokens.length) return [];

  game.next({ group });
  for (const token of tokens) {
    applyTilt(token, 'sideboard');
    game.zone(zone).push(token);
  }
  if (!getToken(game, record.oracle_id)) game.current.opts.tokens.push(getReducedCard(record));
  if (!options.silent) {
    const place = `${zone === 'battlefield' || zone === 'stack' ? 'onto' : 'into'} the ${zone}`;
    game.log(`Put ${length} ${length === 1 ? 'copy' : 'copies'} of ${record.name} ${place}.`);
  }
  game.publish();
  return tokens;
}
