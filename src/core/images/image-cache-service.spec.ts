/*
 * Tests the image cache against a simulated device and a stubbed fetch, then the directive against
 * a stubbed load. Timers are faked, so the wait before a download and the slow answers pass only
 * when a test advances the clock. Device, cache and mocks are set up anew for each test, so files
 * stored by one are not seen by the next.
 */
import { Component, ErrorHandler, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TestDevice } from '#platform/testing';
import { CachedImageDirective } from './cached-image-directive';
import { ImageCacheService } from './image-cache-service';

const ADDRESS = 'https://proxy.test/?url=a';
/**
 * What the cache stores for the picture below: its type and bytes as one data URL.
 */
const STORED = 'data:image/png;base64,AQID';
const picture = {
  ok: true,
  blob: async () => ({ type: 'image/png', arrayBuffer: async () => Uint8Array.of(1, 2, 3).buffer }),
};

let device: TestDevice;
let cache: ImageCacheService;
const handleError = vi.fn();
const download = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', download.mockReset().mockResolvedValue(picture));
  handleError.mockReset();
  device = new TestDevice();
  TestBed.configureTestingModule({
    providers: [device.providers, { provide: ErrorHandler, useValue: { handleError } }],
  });
  cache = TestBed.inject(ImageCacheService);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('ImageCacheService', () => {
  // Two loads at once stand for two images with the same URL, which must share one download. The
  // 1500 ms then let that download begin, so its outcome can be checked on return.
  async function loadAndWait(): Promise<string | null> {
    const [shown] = await Promise.all([cache.load(ADDRESS), cache.load(ADDRESS)]);
    await vi.advanceTimersByTimeAsync(1500);
    return shown;
  }

  it('fills itself once while online, and serves the file only offline', async () => {
    expect([await loadAndWait(), await loadAndWait()]).toEqual([ADDRESS, ADDRESS]);
    expect(download).toHaveBeenCalledTimes(1);

    device.network.getStatus.mockResolvedValue({ connected: false });
    await loadAndWait();
    // Offline, a URL with a stored file gives the data URL, and one without a file comes back
    // unchanged.
    expect([await cache.load(ADDRESS), await cache.load('unseen')]).toEqual([STORED, 'unseen']);
    // The size counts the stored text, not the three bytes of the picture.
    expect((await cache.getStats()).size).toBe(STORED.length);
    expect(await cache.clear()).toMatchObject({ initialized: true, size: 0 });
  });

  it('stores no error page, and tries again at the next load', async () => {
    // Only the first answer is a 502. fetch throws on it, keep reports the error and forgets that
    // the file was being downloaded, and so the second load may try again.
    download.mockResolvedValueOnce({ ...picture, ok: false, status: 502 });
    await loadAndWait();
    expect([device.filesystem.files.size, handleError.mock.calls.length]).toEqual([0, 1]);
    await loadAndWait();
    expect(device.filesystem.files.size).toBe(1);
  });

  it('replaces a file that stands where its folder belongs', async () => {
    // The stray file must be there before the first call to the cache, since the folder is looked
    // at once and the result is kept.
    device.filesystem.files.set('CACHE/QV-IMAGE-CACHE', 'stray');
    expect(await cache.getStats()).toMatchObject({ initialized: true, size: 0 });
  });
});

describe('CachedImageDirective', () => {
  @Component({
    imports: [CachedImageDirective],
    template: `<img
      alt=""
      [cached]="href()"
      [cachedEnabled]="enabled()"
      (cachedLoaded)="events.push($event)"
      (cachedError)="events.push($event)"
    />`,
  })
  class Host {
    readonly href = signal('slow');
    readonly enabled = signal(true);
    readonly events: unknown[] = [];
  }

  it('shows the latest URL only, nothing after a failure, and the source when disabled', async () => {
    vi.spyOn(cache, 'load').mockImplementation(async (href) => {
      // A bare string is thrown so that the last event can be compared with it directly.
      if (href === 'broken') throw 'no folder';
      if (href === 'slow') await new Promise((resolve) => setTimeout(resolve, 50));
      return `file:${href}`;
    });
    const fixture = TestBed.createComponent(Host);
    const host = fixture.componentInstance;
    // The 100 ms outlast the 50 ms of the slow answer, so a late image would have shown itself by
    // then.
    const shown = async () => {
      fixture.detectChanges();
      await vi.advanceTimersByTimeAsync(100);
      return (fixture.nativeElement as HTMLElement).querySelector('img')?.getAttribute('src');
    };
    // Starts the load of the slow URL, so that it is still under way when the next one is set.
    fixture.detectChanges();
    host.href.set('fast');
    expect(await shown()).toBe('file:fast');
    host.href.set('broken');
    expect(await shown()).toBeNull();
    host.enabled.set(false);
    expect(await shown()).toBe('broken');
    // The fast image gives true, the failure false and then its error. Disabling adds nothing,
    // because loaded was false already.
    expect(host.events).toEqual([true, false, 'no folder']);
  });
});
