import { ErrorHandler, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { PriceContext } from '#cards/core';
import { provideStoredCards } from '#cards/core/testing';
import { TrackingService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';

/** The real services on a fake clock, over a test device and overlays that draw nothing. */
export async function menuBench(tags: Platforms[] = ['desktop'], providers: Provider[] = []) {
  vi.useFakeTimers({ now: new Date('2024-01-10T12:00:00Z') });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  const device = new TestDevice();
  const overlays = new FakeOverlays();
  const errors: unknown[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(...tags),
      provideStoredCards(),
      device.providers,
      overlays.provider,
      { provide: ErrorHandler, useValue: { handleError: (error: unknown) => errors.push(error) } },
      providers,
    ],
  });
  const track = vi.spyOn(TestBed.inject(TrackingService), 'track');
  const settle = (ms = 300) => vi.advanceTimersByTimeAsync(ms);
  TestBed.inject(PriceContext);
  await settle();

  return {
    device,
    overlays,
    errors,
    settle,
    /** The tracked events, each as "name category label". */
    events: () => track.mock.calls.map(([name, of]) => `${name} ${of?.category} ${of?.label}`),
    menu: () => overlays.top('actionSheet'),
    /** Taps an entry of the open menu, and waits for the menu to close and its handler to run. */
    async choose(label: string): Promise<void> {
      await (await overlays.top('actionSheet')).press(label);
      await settle();
    },
  };
}
