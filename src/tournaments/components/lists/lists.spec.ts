/*
 * Checks how the pairings list counts taps on a score and what a viewer may still do, and which
 * standings the standings list shows. Tournaments are built from short texts such as 'AB12', where
 * A has 1 win and B has 2. Outputs are noted as strings, so one comparison covers their kind,
 * order, player and points.
 */
import { TestBed } from '@angular/core/testing';
import { provideGestures } from '#platform';
import type { TournamentPairingSide } from '#tournaments/core';
import { played } from '#tournaments/core/testing';
import { pressKey, render } from '#ui/testing';
import { TournamentPairingsListComponent } from './tournament-pairings-list-component';
import { TournamentStandingsListComponent } from './tournament-standings-list-component';

beforeEach(() => void TestBed.configureTestingModule({ providers: [provideGestures()] }));

function pairingsOf(results: string, disabled = false) {
  const tourney = played('ABC', results);
  const view = render(TournamentPairingsListComponent, {
    tourney,
    pairings: tourney.rounds[0]?.pairings,
    disabled,
  });
  const events: string[] = [];
  // The points are read when the output fires, so 'score A1' proves that the event already carries
  // the new count.
  const note = (kind: string) => (side: TournamentPairingSide) =>
    events.push(`${kind} ${side.id}${side.points}`);
  view.host.scoreUpdated.subscribe(note('score'));
  view.host.playerClicked.subscribe(note('click'));
  view.host.playerPressed.subscribe(note('press'));
  return { ...view, events };
}

// The tournament input is never renewed between taps, so the second tap on 'AB00' reaches 2 only
// through the component's own copy. For 'AB12' the opponent's drop to 1 must be reported before
// A's rise to 2.
it.each([
  ['AB00', 1, ['score A1']],
  ['AB00', 2, ['score A1', 'score A2']],
  ['AB21', 1, ['score A0']],
  ['AB02', 1, ['score A1']],
  ['AB12', 1, ['score B1', 'score A2']],
  ['AB22', 1, ['score B1', 'score A0']],
])('scores %s with %i taps', (results, taps, expected) => {
  const { find, events } = pairingsOf(results);
  const button = find('.score');
  while (taps--) button.click();
  expect(events).toEqual(expected);
});

it('shows a bye as 2, and lets a viewer only open players', () => {
  const { all, find, texts, events } = pairingsOf('AB11 C', true);
  expect(texts('.score')).toEqual(['1', '1', '2']);
  expect(all('.score').map(({ dataset }) => dataset['color'])).toEqual([
    'tertiary',
    'tertiary',
    'primary',
  ]);
  // The Delete key leaves no event because a disabled list ignores presses; the click after it
  // still gets through.
  pressKey(find('.player'), 'Delete');
  find('.player').click();
  expect(events).toEqual(['click A1']);
});

it('computes the standings of a round that a running tournament lacks', () => {
  const { texts, set } = render(TournamentStandingsListComponent, {
    tourney: played('AB', 'AB12'),
    round: 2,
    expandedView: true,
  });
  expect(texts('tbody tr:first-child td')).toEqual([
    '1st',
    'B',
    '3',
    '33.333',
    '66.667',
    '33.333',
    '',
  ]);
  // Round 1 exists but keeps no standings, and must stay empty rather than fall back to computed
  // ones as round 2 does.
  set({ round: 1 });
  expect(texts('tbody tr')).toEqual([]);
});
