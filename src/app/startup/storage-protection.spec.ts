/*
 * Drives the storage protection with fake writes and a fake count of unsent items, and checks when
 * it asks the browser for persistent storage.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { StorageService, UnsentItems } from '#core';
import { StorageProtection } from './storage-protection';

it('asks the browser once, as soon as something has stayed on this device alone', async () => {
  vi.useFakeTimers();
  const persist = vi.fn(async () => false);
  vi.stubGlobal('navigator', { storage: { persist } });
  const writes$ = new Subject<void>();
  const count = vi.fn(async () => 0);
  TestBed.configureTestingModule({
    providers: [
      { provide: StorageService, useValue: { writes$ } },
      { provide: UnsentItems, useValue: { count } },
    ],
  });
  TestBed.inject(StorageProtection).start();
  await vi.advanceTimersByTimeAsync(60_000);
  // The start alone leads to one count, and a count of zero asks for nothing.
  expect(count).toHaveBeenCalledOnce();
  expect(persist).not.toHaveBeenCalled();

  // From here one item is unsent. Three writes follow, and although the browser answers false, it
  // is asked only once.
  count.mockResolvedValue(1);
  for (let edit = 0; edit < 3; edit++) {
    writes$.next();
    await vi.advanceTimersByTimeAsync(60_000);
  }
  expect(persist).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});
