/*
 * Checks when KeepAwakeService takes, renews and releases the lock, on native platforms through a
 * fake plugin and in browsers through a fake navigator.wakeLock. The platform tags given to setUp
 * choose between the two. Timers are faked, and advancing them by 0 ms lets work finish that a
 * test cannot await, such as the answer to a visibility change.
 */
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { PreferencesService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { KeepAwakeService } from './keep-awake-service';

/**
 * All requests hand out the same lock object and mark it as held. A test plays a browser that
 * drops the lock by calling release() on it.
 */
function setUp(...tags: Platforms[]) {
  const device = new TestDevice();
  const lock = { released: true, release: async () => void (lock.released = true) };
  const request = vi.fn(async () => Object.assign(lock, { released: false }));
  // Must be configurable, or the cleanup after each test could not delete it.
  Object.defineProperty(navigator, 'wakeLock', { value: { request }, configurable: true });
  TestBed.configureTestingModule({
    providers: [provideTestCore(), provideTestPlatform(...tags), device.providers],
  });
  return { plugin: device.keepAwake, lock, request, service: TestBed.inject(KeepAwakeService) };
}

describe('KeepAwakeService', () => {
  beforeEach(() => void vi.useFakeTimers());

  afterEach(() => {
    Reflect.deleteProperty(navigator, 'wakeLock');
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  it('lets go of the screen although the preference was set meanwhile, and then obeys it', async () => {
    const { service, plugin } = setUp('capacitor');
    // The second call finds the lock kept and leaves the plugin alone.
    await Promise.all([service.enable(false), service.enable(false)]);
    const preferences = TestBed.inject(PreferencesService);
    void preferences.updatePreference('filters.general.preventSleepDisabled', true);
    await vi.advanceTimersByTimeAsync(0);
    // Releasing looks only at the service's state, not at the preference. The preference then
    // stops the next request, so each plugin method is called just once.
    await service.enable();
    await service.enable(false);
    expect(plugin.keepAwake).toHaveBeenCalledOnce();
    expect(plugin.allowSleep).toHaveBeenCalledOnce();
  });

  it('asks again for a lock that the browser dropped, as long as it is wanted', async () => {
    const { service, lock } = setUp();
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
    const comeBack = async () => {
      await lock.release();
      document.dispatchEvent(new Event('visibilitychange'));
      await vi.advanceTimersByTimeAsync(0);
      return service.isEnabled();
    };
    await service.enable(false);
    expect(await comeBack()).toBe(true);
    // Dropped without a visibility event this time: the next enable(false) must notice by itself
    // that the lock is gone.
    await lock.release();
    await service.enable(false);
    expect(service.isEnabled()).toBe(true);
    await service.enable();
    // After enable() nobody wants the lock, so coming back requests none.
    expect(await comeBack()).toBe(false);
  });

  it('keeps no lock that is granted after the page has closed', async () => {
    const { service, request } = setUp();
    // Neither call waits for the other here. Without the queue, the release would run before the
    // lock is granted, find nothing to release, and leave the lock on.
    await Promise.all([service.enable(false), service.enable()]);
    expect([request.mock.calls.length, service.isEnabled()]).toEqual([1, false]);
  });

  it('does not repeat a refused request with every tap, but when the page comes to be seen', async () => {
    const { service, request } = setUp();
    request.mockRejectedValueOnce(new Error('The page is hidden'));
    await expect(service.enable(false)).rejects.toThrow('The page is hidden');
    // Resolves without a request, because the state is still refused.
    await service.enable(false);
    expect(request).toHaveBeenCalledOnce();

    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
    // Becoming visible lifts the refusal, and the second request is granted.
    document.dispatchEvent(new Event('visibilitychange'));
    await vi.advanceTimersByTimeAsync(0);
    expect(service.isEnabled()).toBe(true);
  });
});
