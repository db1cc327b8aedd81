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
  TestBed.inject(SizeWarning).start();
  const publish = async (type: string, status: number, lists: Partial<SyncResult> = {}) => {
    const local = { id: 'a', name: 'Box' } as SyncItem;
    const errors = [new SyncError('', { local, error: new HttpErrorResponse({ status }) })];
    const none = { changes: 0, updated: [], deleted: [], saved: [], obsolete: [], unchanged: [] };
    TestBed.inject(SyncResults).publish({ type, errors, ...none, ...lists });
    await vi.advanceTimersByTimeAsync(60_000);
    return overlays.created.length;
  };

  expect(await publish('BINDER_SYNC', 500)).toBe(0);
  expect(await publish('BINDER_SYNC', 413)).toBe(1);
  const { header, message } = (await overlays.top('toast')).options;
  expect(header).toBe('"Box" is too large for your account.');
  expect(message).toContain('Move cards to another binder');
  expect(await publish('BINDER_SYNC', 413)).toBe(1);
  expect(await publish('BINDER_SYNC', 413, { errors: [], saved: [{ id: 'a' }] })).toBe(1);
  expect(await publish('DECK_SYNC', 413)).toBe(2);
});
