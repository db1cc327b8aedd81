import type { Tournament, TournamentPairing, TournamentRound } from '../tournament';

/**
 * The draft with the saved matches' ids, order and seats in each round that has the same matches. Two
 * devices that start a round apart mostly pair it alike, and then the results of both count.
 */
export function alignRounds(saved: Tournament, draft: Tournament): Tournament {
  const rounds = draft.rounds.map((round, at) => alignRound(saved.rounds[at]?.pairings, round));
  return { ...draft, rounds };
}

function alignRound(
  saved: readonly TournamentPairing[] = [],
  round: TournamentRound,
): TournamentRound {
  const pairings = saved.flatMap(({ id, index, home, away }) => {
    const players = [home.id, away.id];
    const own = round.pairings.find(
      (match) => players.includes(match.home.id) && players.includes(match.away.id),
    );
    if (!own) return [];
    const isSwapped = own.home.id !== home.id;
    return { ...own, id, index, ...(isSwapped && { home: own.away, away: own.home }) };
  });
  const isAlike = [saved, round.pairings].every(({ length }) => length === pairings.length);
  return isAlike ? { ...round, pairings } : round;
}
