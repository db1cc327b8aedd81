/*
 * Runs the warning over a fake disk and counts the toasts that it raises. The first test starts
 * the services anew several times over one disk and switches whether its database may be opened.
 * The second keeps one set of services, makes single writes fail and moves fake time past the
 * retry delay.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { StorageService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { RELOAD_PAGE } from '#platform';
import { TestDisk } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { StorageWarning } from './storage-warning';

it('StorageWarning offers a reload once for each time that the database is lost', async () => {
  const [disk, reload] = [new TestDisk(), vi.fn()];
  const start = async (isForbidden: boolean) => {
    disk.isForbidden = isForbidden;
    const overlays = new FakeOverlays();
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideTestCore(disk),
        provideTestPlatform('desktop'),
        overlays.provider,
        { provide: RELOAD_PAGE, useValue: reload },
      ],
    });
    await TestBed.inject(StorageService).ready();
    TestBed.inject(StorageWarning).start();
    // `toObservable` emits from an effect, so without this tick the warning would not learn the
    // state of the database.
    TestBed.tick();
    await Promise.resolve();
    return overlays;
  };

  const warning = await (await start(true)).top('toast');
  expect(warning.options.header).toContain('could not be read');
  await warning.press('Reload');
  expect(reload).toHaveBeenCalledOnce();

  const counts: number[] = [];
  // The run above has warned and left its mark, so a second loss adds 0. The good run adds 0 and
  // removes the mark, and the next loss warns again.
  for (const isForbidden of [true, false, true]) {
    counts.push((await start(isForbidden)).created.length);
  }
  expect(counts).toEqual([0, 0, 1]);
});

it('StorageWarning speaks once for each time that the disk is full, and not of a hiccup', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const [disk, overlays] = [new TestDisk(), new FakeOverlays()];
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(disk),
      provideTestPlatform('desktop'),
      overlays.provider,
      { provide: ErrorHandler, useValue: { handleError: vi.fn() } },
    ],
  });
  const storage = await TestBed.inject(StorageService).instance();
  TestBed.inject(StorageWarning).start();
  const save = async (fails: boolean) => {
    disk.main.failure = fails ? new Error('The disk is full.') : undefined;
    await storage.set('deck', {}).catch(() => undefined);
  };
  const warnings = () => overlays.created.length;

  await save(true);
  // The disk is well again before the retry after 2000 ms, whose flush then succeeds.
  disk.main.failure = undefined;
  await vi.advanceTimersByTimeAsync(5000);
  expect(warnings()).toBe(0);

  await save(true);
  await save(true);
  await vi.advanceTimersByTimeAsync(5000);
  // Still the same spell of failure: the retry gives true once more, and `distinctUntilChanged`
  // holds it back.
  await save(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(warnings()).toBe(1);

  // A write that succeeds ends the spell, so the next failure counts as a new one.
  await save(false);
  await save(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(warnings()).toBe(2);
});
