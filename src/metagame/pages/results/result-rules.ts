import type { MetagameArchetype, ResultFinisher, TournamentResult } from '#metagame/core';
import { Arrays, Numbers, Sort } from '#util';

export const RECENT_LIMIT = 25;

const SIZE_ICONS = new Map([
  ['premier', 'trophy'],
  ['large', 'podium'],
  ['medium', 'ribbon'],
]);
const RANK_BOUNDS = [0, 1, 2, 4, 8, 16, 32, 64];

/** How the decks with one colour fared in an event. */
export interface ResultColorStat {
  code: string;
  totalDecks: number;
  percentDecks: number;
  totalPlace: number;
  totalWins: number;
  totalLosses: number;
}

/** An event with only the finishers of one archetype. The first of them decides the columns. */
export interface RecentEvent extends TournamentResult {
  finishers: ResultFinisher[];
  hasPlaces: boolean;
  hasRecords: boolean;
}

export function getSizeIcon({ size }: TournamentResult): string {
  return SIZE_ICONS.get(size ?? '') ?? 'star';
}

/** "12 players", or else "3 decks". */
export function attendanceOf({ players, finishers }: TournamentResult): string {
  const [count, noun] = players ? [players, 'player'] : [finishers?.length, 'deck'];
  return count ? `${count} ${noun}${count > 1 ? 's' : ''}` : '';
}

/** The band of a place, such as "1", "5-8" or "65-x". */
export function getRankLevel(place = 0): string {
  const at = RANK_BOUNDS.findIndex((bound) => place <= bound);
  const [below = 0, bound] = [RANK_BOUNDS.at(at < 0 ? -1 : at - 1), RANK_BOUNDS[at]];
  return at >= 0 && at <= 2 ? String(bound) : `${below + 1}-${bound ?? 'x'}`;
}

/** Whether a finisher is shown by its place, having no record with a win. */
export function usePlaces({ wins, losses }: ResultFinisher): boolean {
  return !((wins ?? 0) >= 1 && (losses ?? -1) >= 0);
}

/** A finisher without a place counts as first, as all of a league's do. */
export function withPlaces(finishers: readonly ResultFinisher[] | undefined): ResultFinisher[] {
  return (finishers ?? []).map((finisher) => ({ ...finisher, place: finisher.place || 1 }));
}

/** The most played colour first. */
export function colorStats(finishers: readonly ResultFinisher[]): ResultColorStat[] {
  const codes = [...new Set(finishers.flatMap(({ deckColors }) => deckColors ?? []))].sort();
  const stats = codes.map((code) => {
    const playing = finishers.filter(({ deckColors }) => deckColors?.includes(code));
    const total = (key: 'place' | 'wins' | 'losses') =>
      Arrays.sum(playing.map((finisher) => Numbers.ensureInteger(finisher[key])));
    return {
      code,
      totalDecks: playing.length,
      percentDecks: (100 * playing.length) / finishers.length,
      totalPlace: total('place'),
      totalWins: total('wins'),
      totalLosses: total('losses'),
    };
  });
  return Sort.desc(stats, ({ totalDecks }) => totalDecks);
}

export function hasRecord(finisher: ResultFinisher | undefined): boolean {
  return !!(finisher?.wins || finisher?.losses);
}

export function recentEvents({ decks, details }: MetagameArchetype): RecentEvent[] {
  const deckIds = new Set<string | undefined>(decks?.map(({ id }) => id));
  return Sort.desc(details?.events ?? [], ({ date }) => date)
    .flatMap((event) => {
      const finishers = event.finishers?.filter(({ deckId }) => deckIds.has(deckId)) ?? [];
      const [first] = finishers;
      return first
        ? { ...event, finishers, hasPlaces: !!first.place, hasRecords: hasRecord(first) }
        : [];
    })
    .slice(0, RECENT_LIMIT);
}
