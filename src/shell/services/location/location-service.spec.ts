/*
 * Tests how LocationService asks for consent, what it stores, and when it reads the position anew.
 * Geolocation, alert and clock are fakes. Most tests go through a helper that starts an update,
 * answers the question and returns either the resulting settings or the error's message, and then
 * compare this with the stored preferences.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { PreferencesService } from '#core';
import { provideTestCore } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { LocationService } from './location-service';

describe('LocationService', () => {
  let service: LocationService;
  let readPosition: TestDevice['geolocation']['getCurrentPosition'];
  // Closes the alert shown last. It stays undefined until a question appears, and calling it again
  // later has no effect, as its promise is settled.
  let answer: ((detail: { role?: string }) => void) | undefined;
  const stored = () => TestBed.inject(PreferencesService).preferences().location;

  // Advancing by 0 ms lets the alert open before it is answered. If no question appears, the role
  // is ignored and the outcome comes from the service alone.
  async function ask(role?: string) {
    const outcome = service.updateLocation().catch(({ message }: Error) => message);
    await vi.advanceTimersByTimeAsync(0);
    answer?.({ role });
    return outcome;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    answer = undefined;
    const device = new TestDevice();
    // The timestamp follows the fake clock, so that moving the clock ages the position.
    readPosition = device.geolocation.getCurrentPosition.mockImplementation(async () => ({
      coords: { latitude: 52, longitude: 13 },
      timestamp: Date.now(),
    }));
    const alert = {
      present: async () => undefined,
      onDidDismiss: () => new Promise((resolve) => (answer = resolve)),
    };
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        device.providers,
        { provide: AlertController, useValue: { create: async () => alert } },
      ],
    });
    service = TestBed.inject(LocationService);
  });

  afterEach(() => vi.useRealTimers());

  it('records the consent and the position after "Yes"', async () => {
    const expected = { enabled: true, accepted: true, lastKnown: { latitude: 52, longitude: 13 } };
    expect(await ask('yes')).toMatchObject(expected);
    expect(stored()).toMatchObject(expected);
  });

  it('does not ask again after "No", but does after a dismissal', async () => {
    expect([await ask('backdrop'), await ask('no')]).toEqual(['User declined.', 'User declined.']);
    // The different message shows that no question was asked: the "yes" had nothing to answer.
    expect(await ask('yes')).toBe('Location is disabled in preferences.');
    expect(readPosition).not.toHaveBeenCalled();
  });

  it('shows one question at a time', async () => {
    // Left unanswered on purpose, so that its dialog is still open for the second call.
    void service.updateLocation();
    await expect(service.updateLocation()).rejects.toThrow('Location dialog already active.');
  });

  it('records no consent for a quiet reading, fresh or not', async () => {
    await ask('no');
    await service.updateLocationQuiet();
    // The clock has not moved, so this call finds the position that the first one stored.
    await service.updateLocationQuiet();
    expect(stored()).toMatchObject({
      enabled: false,
      accepted: false,
      lastKnown: { latitude: 52 },
    });
    expect(await service.updateLocationIfEnabled()).toBeNull();
  });

  it('reuses a position for an hour, and settles for low accuracy when it must', async () => {
    await service.updateLocationQuiet();
    vi.setSystemTime(Date.now() + 59 * 60_000);
    await service.updateLocationQuiet();
    // Now 61 minutes after the first reading, so the position is too old. The accurate attempt
    // fails and the less accurate one follows, which makes three readings in all.
    vi.setSystemTime(Date.now() + 2 * 60_000);
    readPosition.mockRejectedValueOnce(new Error('timeout'));
    await service.updateLocationQuiet();
    expect(readPosition.mock.calls.flat()).toEqual([
      { enableHighAccuracy: true, timeout: 5000 },
      { enableHighAccuracy: true, timeout: 5000 },
      { enableHighAccuracy: false, timeout: 10_000 },
    ]);
  });
});
