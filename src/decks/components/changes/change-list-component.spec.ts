import { TestBed } from '@angular/core/testing';
import { CardViewerService } from '#cards/components';
import { provideStoredCards } from '#cards/core/testing';
import { render } from '#ui/testing';
import { toCardChanges } from './card-change';
import { ChangeListComponent } from './change-list-component';

function groupsOf(length: number) {
  const entries = Array.from({ length }, (_, n) => ({ id: `${n}`, oracle_id: 'o', quantity: 1 }));
  return [{ key: 'main', title: 'Main', changes: toCardChanges(entries, new Map()) }];
}

describe('ChangeListComponent', () => {
  afterEach(() => vi.useRealTimers());

  it('draws a long list in steps, and keeps its rows when one goes', async () => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [provideStoredCards([]), { provide: CardViewerService, useValue: {} }],
    });
    const list = render(ChangeListComponent, { groups: groupsOf(45) });
    const counts = [];
    for (let step = 0; step < 3; step++) {
      counts.push(list.all('.card').length);
      await vi.advanceTimersByTimeAsync(50);
    }
    list.set({ groups: groupsOf(44) });
    expect([...counts, list.all('.card').length]).toEqual([20, 40, 45, 44]);
  });
});
