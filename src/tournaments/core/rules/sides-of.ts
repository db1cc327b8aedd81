import type { TournamentPairing, TournamentPairingSide } from '../tournament';

type View = readonly [own: TournamentPairingSide, other: TournamentPairingSide];

/** Each match twice: as its home player sees it, and as its away player does. */
export function sidesOf(matches: readonly TournamentPairing[]): View[] {
  return matches.flatMap(({ home, away }): View[] => [
    [home, away],
    [away, home],
  ]);
}
