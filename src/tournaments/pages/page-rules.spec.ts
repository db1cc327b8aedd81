/*
 * Checks the pure rules behind the set-up and view pages, then drives OpenTournament against a
 * fake TournamentsService. In those last two tests a BehaviorSubject plays the store: each value
 * put into it is a stored change, fake timers carry the waits, and calls to the mocks are counted
 * after each step.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of } from 'rxjs';
import {
  endTournament,
  getCurrentRound,
  startNextRound,
  type Tournament,
  TournamentsService,
} from '#tournaments/core';
import { provideTestCore, signIn, TEST_USER_ID } from '#core/testing';
import { played, tournamentOf } from '#tournaments/core/testing';
import { recentPlayers, roundsNotice } from './add/set-up-rules';
import { OpenTournament } from './view/open-tournament';
import { getRoundBanner, pairingsInOrder, visibleRoundNumber } from './view/view-rules';

const running = { ...played('AB', 'AB20', 'AB20', 'AB20'), totalRounds: 3 };

it('falls back to the first or the current round, and lists it by match points', () => {
  const asked = [null, 'x', '0', '-4', '2.7', '9'];
  // The current round is 3. No number at all (null, 'x') gives 3, anything below the first round
  // gives 1, '2.7' loses its fraction, and '9' is held to 3.
  expect(asked.map((round) => visibleRoundNumber(running, round))).toEqual([3, 3, 1, 1, 2, 3]);

  // F has won as many games as D, but has lost the match, while D has drawn.
  const second = startNextRound(played('ABCDEF', 'AB20 CD11 EF21'));
  const tables = pairingsInOrder(second, getCurrentRound(second)).map(({ home }) => home.id);
  expect(tables.join('')).toBe('EDF');
});

it.each([
  [running, 2, 'pairings', 'Final|Round (3)|In Progress'],
  [endTournament(running), 2, 'pairings', 'Final|Round (3)|'],
  [running, 0, 'pairings', '|Round 1|Complete'],
  [running, 0, 'standings', '|Round 1|'],
])('names a round (%#)', (tourney, at, segment, expected) => {
  // The banner is compared as prefix|text|suffix, so the order of its properties matters here. An
  // empty part still leaves its bar, as in '|Round 1|'.
  expect(Object.values(getRoundBanner(tourney, tourney.rounds[at], segment)).join('|')).toBe(
    expected,
  );
});

it('warns of too few or too many rounds', () => {
  expect(roundsNotice(3, 10)).toMatch(/^Minimum of 4 rounds recommended for 10 players\. The/);
  expect(roundsNotice(6, 10)).toMatch(/^Maximum of 4 .* multiple times\.$/);
  // No notice is due for a fitting number, a negative number of rounds or a single player.
  expect([roundsNotice(4, 10), roundsNotice(-1, 10), roundsNotice(5, 1)].join('')).toBe('');
});

it('takes the recent players from the latest tournament that has any', () => {
  const dated = (names: string, updated?: string) => ({ ...tournamentOf(names), updated });
  const players = recentPlayers([
    dated('X'),
    dated('AB', '2025'),
    dated('', '2026'),
    dated('C', '2024'),
  ]);
  // The 2026 tournament is the latest but has no players, so AB from 2025 wins over C from 2024
  // and the undated X.
  expect(players).toEqual([...'AB'].map((name) => ({ name, id: expect.stringMatching(/.{36}/) })));
});

it('sends changes only, also after a failure and at the end, and renews its copy', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(console, 'warn').mockReturnValue();
  const stored = new BehaviorSubject<Tournament>(running);
  const onChange = vi.fn();
  // Both calls reject throughout, so the counts below also show that a failure does not end the
  // subscriptions.
  const [saveTournamentRemote, refreshTournament] = [0, 1].map(() =>
    vi.fn().mockRejectedValue('offline'),
  );
  const useValue = {
    loadTournamentById: () => stored,
    query: { getEntity: () => stored.value },
    saveTournamentRemote,
    refreshTournament,
  };
  TestBed.configureTestingModule({
    providers: [provideTestCore(), { provide: TournamentsService, useValue }],
  });
  TestBed.runInInjectionContext(() => new OpenTournament(of(running.id), onChange));

  const counts: number[] = [];
  for (const change of [
    {},
    { name: 'a', dirty: true },
    { name: 'a' },
    { name: 'b', dirty: true },
  ]) {
    stored.next({ ...running, ...change });
    await vi.advanceTimersByTimeAsync(1000);
    counts.push(saveTournamentRemote!.mock.calls.length);
  }
  // The equal copy is dropped, 'a' is sent after the pause of one second, its cleared dirty mark
  // sends nothing, and 'b' is sent. With the opened copy, that makes three calls of onChange.
  expect(counts).toEqual([0, 1, 1, 2]);
  expect(onChange).toHaveBeenCalledTimes(3);

  // This one comes from opening. Four seconds have passed, too few for the renewal every 15
  // seconds.
  expect(refreshTournament).toHaveBeenCalledTimes(1);
  window.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(0);
  expect(refreshTournament).toHaveBeenCalledTimes(2);
  stored.next({ ...running, name: 'c', dirty: true });
  // Destroying comes before the pause has run out, so 'c' can only be sent by the destroy hook.
  TestBed.resetTestingModule();
  expect(saveTournamentRemote!.mock.lastCall).toEqual([stored.value]);
});

it('renews a running or lately ended tournament on screen, unless a viewer has changed more than its timer', async () => {
  const refreshTournament = vi.fn().mockResolvedValue(undefined);
  const stored = new BehaviorSubject<Tournament>(running);
  const useValue = {
    loadTournamentById: () => stored,
    query: { getEntity: () => undefined },
    saveTournamentRemote: () => Promise.resolve(),
    refreshTournament,
  };
  TestBed.configureTestingModule({
    providers: [provideTestCore(), { provide: TournamentsService, useValue }],
  });
  await signIn();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  TestBed.runInInjectionContext(() => new OpenTournament(of(running.id), () => undefined));

  const updated = new Date().toISOString();
  const ended = endTournament({ ...running, sourceId: TEST_USER_ID });
  const counts: number[] = [];
  for (const shown of [
    { ...running, sourceId: TEST_USER_ID },
    { ...ended, updated },
    { ...ended, name: 'Old', updated: '2020-01-01T00:00:00.000Z' },
    { ...ended, updated, sourceId: 'another' },
    { ...ended, updated, sourceId: 'another', name: 'Changed', dirty: true },
    { ...running, sourceId: 'another', name: 'Timed', dirty: true },
  ]) {
    stored.next(shown);
    // Clearing after the new copy is in leaves just the calls of the next 15 seconds, which hold
    // one tick of the interval.
    refreshTournament.mockClear();
    await vi.advanceTimersByTimeAsync(15_000);
    counts.push(refreshTournament.mock.calls.length);
  }
  // In order: the host's running one, just ended, ended long ago, a viewer's unchanged copy, a
  // viewer's changed copy after the end, and a viewer's changed copy of a running round, where the
  // change counts as the timer's.
  expect(counts).toEqual([1, 1, 0, 1, 0, 1]);
});
