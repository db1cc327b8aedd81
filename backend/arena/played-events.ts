import type { ArenaData, ArenaOwner } from './arena-data';

interface Side {
  name?: string;
  rank?: string;
  tier?: number;
  deck?: { id?: string };
}

export interface SavedMatch {
  id: string;
  format?: string;
  player?: Side | null;
  opponent?: Side | null;
}

export interface SavedGame {
  matchId: string;
  number?: number;
  duration?: number;
  /** A player's name, which is also the id of their account. */
  winner?: string | null;
}

interface SavedEvent {
  id: string;
  deck?: { id?: string; format?: string; main?: unknown[] };
  cardPool?: unknown[];
}

/** An event is sent when it is joined and again with its cards, and the first may arrive last. */
export function withKnownCards(event: SavedEvent, before: SavedEvent | undefined): SavedEvent {
  const hasCards = (one?: SavedEvent) => !!(one?.deck?.main?.length || one?.cardPool?.length);
  return before && hasCards(before) && !hasCards(event) ? before : event;
}

/** A match that is sent again carries the rank of today, or none; the one known before stays. */
export function withKnownRank(match: SavedMatch, before: SavedMatch | undefined): SavedMatch {
  const { rank, tier } = before?.player ?? {};
  if (!match.player || !rank || rank === 'unknown') return match;
  return { ...match, player: { ...match.player, rank, tier } };
}

/** Saves arrive in any order, so an event is known by its matches and games too. */
export function playedEvents(arena: ArenaData, owner: ArenaOwner) {
  const events = arena.rows<SavedEvent>(owner, 'event');
  const byEvent = <T>(kind: 'match' | 'game') =>
    Map.groupBy(arena.rows<T>(owner, kind), ({ eventId }) => eventId);
  const [matches, games] = [byEvent<SavedMatch>('match'), byEvent<SavedGame>('game')];
  const saved = new Map(events.map(({ record }) => [record.id, record]));

  return [...new Set([...saved.keys(), ...matches.keys(), ...games.keys()])].map((id) => {
    const played = (matches.get(id) ?? []).map(({ record }) => record);
    // The latest first, so that the player's first entry has their latest rank.
    const sides = played.toReversed().flatMap(({ player, opponent }) => [player, opponent]);
    const players = Map.groupBy(
      sides.filter((side) => !!side),
      ({ name }) => name,
    );
    return {
      ...saved.get(id),
      id,
      sourceId: owner.arenaUserId,
      format: saved.get(id)?.deck?.format ?? played[0]?.format,
      matches: played,
      players: [...players].map(([arenaUserId, [side]]) => ({
        details: { arenaUserId, rank: side?.rank, tier: side?.tier },
      })),
      games: (games.get(id) ?? []).map(({ record: { matchId, number, duration, winner } }) => ({
        matchId,
        number,
        details: { duration, winnerArenaId: winner ?? null },
      })),
    };
  });
}

/** The games that a user has played with a deck, on any account; null if there are none. */
export function winRecord(arena: ArenaData, userId: string, deckId: string) {
  const matches = arena.rows<SavedMatch>({ userId }, 'match');
  const events = arena.rows<SavedEvent>({ userId }, 'event');
  const deckOfMatch = new Map(matches.map(({ record }) => [record.id, record.player?.deck?.id]));
  const deckOfEvent = new Map(events.map(({ record }) => [record.id, record.deck?.id]));
  const games = arena
    .rows<SavedGame>({ userId }, 'game')
    .filter(
      ({ eventId, record }) =>
        (deckOfMatch.get(record.matchId) ?? deckOfEvent.get(eventId)) === deckId,
    );
  if (!games.length) return null;
  const wins = games.filter(({ arenaUserId, record }) => record.winner === arenaUserId).length;
  const draws = games.filter(({ record }) => !record.winner).length;
  return { wins, losses: games.length - wins - draws, draws };
}
