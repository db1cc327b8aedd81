/*
 * Lets two syncs fail and the third succeed, and counts the attempts after each of five rounds, a
 * minute apart on a fake clock.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { AuthService, UnsentItems } from '#core';
import { TournamentsService } from '#tournaments/core';
import { UnsentTournaments } from './unsent-tournaments';

it('tries once a minute to send what is unsent, and asks for nothing when all is sent', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let unsent = 1;
  const sync = vi.fn().mockRejectedValueOnce(new Error('The server is down.'));
  sync.mockRejectedValueOnce(new Error('The server is down.'));
  sync.mockImplementation(async () => void (unsent = 0));
  vi.spyOn(console, 'warn').mockReturnValue();
  TestBed.configureTestingModule({
    providers: [
      { provide: AuthService, useValue: { authenticated$: NEVER, isAuthenticated: () => true } },
      { provide: UnsentItems, useValue: { sendWith: () => undefined, count: async () => unsent } },
      { provide: TournamentsService, useValue: { sync } },
    ],
  });
  TestBed.inject(UnsentTournaments);
  const calls: number[] = [];
  for (let minute = 0; minute < 5; minute++) {
    // The first round moves the clock by 0, which shows the attempt at the start by itself.
    await vi.advanceTimersByTimeAsync(minute && 60_000);
    // The service imports the tournaments' code on demand, and fake timers do not wait for that.
    await vi.dynamicImportSettled();
    calls.push(sync.mock.calls.length);
  }
  // Attempts 1 and 2 fail and 3 sends all. The count of unsent items is 0 from then on, so no more
  // follow.
  expect(calls).toEqual([1, 2, 3, 3, 3]);
});
