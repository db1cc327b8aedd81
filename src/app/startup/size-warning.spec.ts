/*
 * Publishes failed syncs, moves a fake clock and counts the toasts, to show which failures warn
 * the user and how often.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { SyncError, type SyncItem, type SyncResult, SyncResults } from '#core';
import { FakeOverlays } from '#ui/testing';
import { SizeWarning } from './size-warning';

it('SizeWarning names what is too large for the account, and repeats it only after a while', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const overlays = new FakeOverlays();
  TestBed.configureTestingModule({ providers: [overlays.provider] });
  const publish = async (type: string, status: number) => {
    const local = { id: 'a', name: 'Box' } as SyncItem;
    const errors = [new SyncError('', { local, error: new HttpErrorResponse({ status }) })];
    TestBed.inject(SyncResults).publish({ type, errors } as SyncResult);
    await vi.advanceTimersByTimeAsync(60_000);
    return overlays.created.length;
  };

  // The first sync ends before there is anybody to speak of it.
  await publish('BINDER_SYNC', 500);
  // Published before the warning starts, so the toast below shows that a late subscriber still
  // hears of it. The 500 before it adds no toast.
  await publish('BINDER_SYNC', 413);
  TestBed.inject(SizeWarning).start();
  await vi.advanceTimersByTimeAsync(0);
  expect(overlays.created).toHaveLength(1);
  const { header, message } = (await overlays.top('toast')).options;
  expect(header).toBe('"Box" is too large for your account.');
  expect(message).toContain('Move cards to another binder');
  // Follows the first toast at once, so it is swallowed.
  expect(await publish('BINDER_SYNC', 413)).toBe(1);
  await vi.advanceTimersByTimeAsync(300_000);
  // Six minutes have now passed since the toast, more than the five required. The id is still 'a',
  // so it is the time that lets this one through, not the new type.
  expect(await publish('DECK_SYNC', 413)).toBe(2);
});
