/*
 * Tests how changed entries are prepared and how the list draws them. Entries go through
 * `toCardChanges` first, because the component takes its groups in that form. One case then
 * renders them under a fake clock, and the other reads the prepared details without rendering.
 */
import { TestBed } from '@angular/core/testing';
import { CardViewerService } from '#cards/components';
import { provideStoredCards } from '#cards/core/testing';
import { DeckPatch } from '#decks/core';
import { buildDeck, buildEntry } from '#decks/core/testing';
import { render } from '#ui/testing';
import { toCardChanges } from './card-change';
import { ChangeListComponent } from './change-list-component';
import { sideOf } from './side-of';

function groupsOf(length: number) {
  const entries = Array.from({ length }, (_, n) => ({ id: `${n}`, oracle_id: 'o', quantity: 1 }));
  return [{ key: 'main', title: 'Main', changes: toCardChanges(entries, new Map()) }];
}

describe('ChangeListComponent', () => {
  // Without this, the fake clock of one test would stay in force for the next.
  afterEach(() => vi.useRealTimers());

  it('draws a long list in steps, and keeps its rows when one goes', async () => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [provideStoredCards([]), { provide: CardViewerService, useValue: {} }],
    });
    const list = render(ChangeListComponent, { groups: groupsOf(45) });
    const counts = [];
    for (let step = 0; step < 3; step++) {
      // Counted before the clock moves on, so the first number is that of the first render. The
      // limit goes 20, 40, 60, and 60 covers all 45.
      counts.push(list.all('.card').length);
      await vi.advanceTimersByTimeAsync(50);
    }
    // The limit is still 60 here, so the 44 rows are drawn at once instead of starting over from
    // 20.
    list.set({ groups: groupsOf(44) });
    expect([...counts, list.all('.card').length]).toEqual([20, 40, 45, 44]);
  });

  it('lists only the details that a reader cares for, and dates as days', () => {
    const [first, later] = ['2026-03-01T10:00:00.000Z', '2026-03-02T10:00:00.000Z'];
    const shock = { finish: 'nonfoil' as const, added: first, notes: 'Signed "by me"' };
    const before = [
      buildEntry('Shock', 2, { details: shock }),
      buildEntry('Gone', 1, { details: shock }),
    ];
    const after = [
      buildEntry('Shock', 2, { details: { ...shock, finish: 'foil', added: later } }),
      buildEntry('New', 1, { details: shock }),
    ];
    const { main } = DeckPatch.diff(buildDeck({ main: after }), buildDeck({ main: before }));
    const shown = toCardChanges(main, new Map()).map(({ entry, details }) => [
      entry.quantity,
      ...details.map(({ key, pieces }) => `${key}: ${sideOf(pieces, 1)}`),
    ]);
    // A wholly new entry leaves out its date and its nonfoil finish, a removed one has no details,
    // and the notes of `Shock` are equal on both sides.
    expect(shown).toEqual([
      [1, 'notes: Signed "by me"'],
      [0, 'added: Mar 2, 2026', 'finish: foil'],
      [-1],
    ]);
  });
});
