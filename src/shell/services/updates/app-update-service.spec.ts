/*
 * Drives the update service with a fake service worker or a fake desktop shell, under fake timers.
 * `setUp` builds the service and returns handles on its surroundings, and `steps` records
 * activating, saving and reloading in the order they happen. The tests send worker events with
 * `report`, press buttons of the fake alerts, and read the menu as a user would see it.
 */
import { ErrorHandler, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, isObservable, Subject } from 'rxjs';
import { RequestProgress } from '#navigation';
import { StorageService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { OFFLINE_WORKER, RELOAD_PAGE } from '#platform';
import { TestDesktopShell } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { Time } from '#util';
import { AppUpdateService } from './app-update-service';

/**
 * Even 0 ms is of use: the pending promise callbacks get to run before the test goes on.
 */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const latest = (value: unknown) => (isObservable(value) ? firstValueFrom(value) : value);

function setUp(...providers: Provider[]) {
  const steps: string[] = [];
  const [overlays, errors] = [new FakeOverlays(), { handleError: vi.fn() }];
  const worker = {
    versionEvents$: new Subject<{ type: string }>(),
    unrecoverable$: new Subject<void>(),
    isServing: vi.fn(() => true),
    checkForUpdate: vi.fn(async () => false),
    activateUpdate: async () => steps.push('activate'),
  };
  // The test's own providers come last and win over the defaults, as the `OFFLINE_WORKER` of null
  // does in the desktop test.
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(),
      overlays.provider,
      { provide: OFFLINE_WORKER, useValue: worker },
      { provide: RELOAD_PAGE, useValue: () => steps.push('reload') },
      { provide: ErrorHandler, useValue: errors },
      providers,
    ],
  });
  vi.spyOn(TestBed.inject(StorageService), 'flush').mockImplementation(
    async () => void steps.push('save'),
  );
  const service = TestBed.inject(AppUpdateService);
  // Gives the titles of the visible items only. An item whose `when` is false ends up as false and
  // is filtered out.
  const menu = async () => {
    const titles = service
      .getMenuItems()
      .map(async (i) => (await latest(i.when)) && latest(i.title));
    return (await Promise.all(titles)).filter(Boolean);
  };
  const report = (type: string) => worker.versionEvents$.next({ type });
  return { service, worker, overlays, errors, steps, menu, report };
}

describe('AppUpdateService', () => {
  beforeEach(() => void vi.useFakeTimers());

  afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  it('checks at the start without a progress bar, since nobody waits for that', async () => {
    const { service, worker } = setUp();
    // This check never settles, and so neither does `init`. It must not be awaited, and the bar is
    // looked at while the check is still running.
    worker.checkForUpdate.mockReturnValue(new Promise(() => undefined));
    void service.init();
    await wait();
    expect(worker.checkForUpdate).toHaveBeenCalledOnce();
    expect(TestBed.inject(RequestProgress).isBusy()).toBe(false);
  });

  it('asks once for a new version, and saves before it reloads', async () => {
    const { service, overlays, steps, report } = setUp();
    await service.init();
    report('VERSION_READY');
    // The second event arrives while the first question is open and joins it, so only one alert is
    // created.
    report('VERSION_READY');
    await (await overlays.top('alert')).press('Reload');
    await wait();
    expect([overlays.created.length, steps]).toEqual([1, ['activate', 'save', 'reload']]);
  });

  it('keeps a version that was put off in the menu, through later checks', async () => {
    const { service, overlays, errors, menu, report } = setUp();
    await service.init();
    report('VERSION_DETECTED');
    expect(await menu()).toEqual([]);
    report('VERSION_READY');
    await (await overlays.top('alert')).press('Cancel');
    // This event sets `available` to the value of `downloaded`, which is still true after the
    // cancelled question. The menu item therefore stays.
    report('NO_NEW_VERSION_DETECTED');
    await wait();
    expect(await menu()).toEqual(['Update now']);
    expect(errors.handleError).not.toHaveBeenCalled();
  });

  it('reports a failed installation, and reloads plainly from a broken state', async () => {
    const { service, worker, overlays, errors, steps, report } = setUp();
    await service.init();
    report('VERSION_INSTALLATION_FAILED');
    worker.unrecoverable$.next();
    await (await overlays.top('alert')).press('Reload');
    await wait();
    // A hard reload skips the activation, so 'activate' is missing here.
    expect(steps).toEqual(['save', 'reload']);
    expect(errors.handleError.mock.calls).toMatchObject([
      [{ message: 'Failed to install SW update.', data: { type: 'VERSION_INSTALLATION_FAILED' } }],
    ]);
  });

  it('checks every six hours, also after a check that failed', async () => {
    const { service, worker } = setUp();
    await service.init();
    // Set after `init`, so the check at six hours is the one that fails. With the one at the start
    // and the one at twelve hours that makes three, which shows that the interval outlives a
    // failure.
    worker.checkForUpdate.mockRejectedValueOnce(new Error('Offline'));
    await wait(12 * Time.HOUR);
    expect(worker.checkForUpdate).toHaveBeenCalledTimes(3);
    expect(TestBed.inject(RequestProgress).isBusy()).toBe(false);
  });

  it('does not wait for a worker that is not serving the page', async () => {
    const { service, worker } = setUp();
    worker.isServing.mockReturnValue(false);
    expect(await service.checkForUpdate()).toBe('ERROR');
  });

  it("follows the desktop shell's download", async () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const shell = new TestDesktopShell();
    const { service, menu } = setUp(shell.provider, { provide: OFFLINE_WORKER, useValue: null });
    const bar = TestBed.inject(RequestProgress);
    shell.emit('mtga-reader-ready', true);
    await service.init();
    shell.emit('update-available', { version: '2' });
    shell.emit('update-download-progress', { percent: 10 });
    shell.emit('update-download-progress', { percent: 41.7 });
    // An empty message is dropped before it reaches the service, so 41.7 stays the last value. The
    // menu rounds it to 42, and the bar keeps it as it is.
    shell.emit('update-download-progress', null);
    expect([await menu(), bar.isBusy(), bar.percent()]).toEqual([['Updating 42%'], true, 41.7]);
    shell.emit('update-downloaded', { version: '2' });
    // The first progress message has cleared `available`, so 'Update now' is not offered after the
    // download either.
    expect([await menu(), bar.isBusy(), bar.percent()]).toEqual([[], false, null]);
  });
});
