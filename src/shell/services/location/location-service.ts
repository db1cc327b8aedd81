/*
 * Serves the location part of the user preferences: streams read it, and updates replace it
 * through one private save. A caller either goes through the consent question first, or takes the
 * variants that don't show it; both end in the same reading step, which hands back the stored
 * position while that is fresh, unless forced. Callers get the merged location as soon as it is
 * handed over for writing, except in the one method that waits for the write.
 */
import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { firstValueFrom, map } from 'rxjs';
import { type GeoPoint, type LocationPreferences, PreferencesService } from '#core';
import { type DevicePosition, GEOLOCATION_PLUGIN } from '#platform';
import { Time } from '#util';

export interface LocationOptions {
  /** Reads the position although location is off, or the last reading is still fresh. */
  force?: boolean;
  /** Settles for low accuracy from the start. */
  quick?: boolean;
}

const CONSENT = { enabled: true, accepted: true };

/** Asks for consent, reads the device's position, and keeps it in the preferences. */
@Service()
export class LocationService {
  private readonly alerts = inject(AlertController);
  private readonly preferences = inject(PreferencesService);
  private readonly geolocation = inject(GEOLOCATION_PLUGIN);
  private asking = false;

  private readonly location$ = this.preferences.preferences$.pipe(map(({ location }) => location));

  readonly position$ = this.location$.pipe(
    map(({ lastKnown, selfReported }) => (isKnown(lastKnown) ? lastKnown : selfReported)),
    map((point) => without<GeoPoint>('_', point)),
  );
  readonly meta$ = this.location$.pipe(
    map((location) => without<Omit<LocationPreferences, 'lastKnown'>>('lastKnown', location)),
  );

  async updateLocation(options: LocationOptions = {}): Promise<LocationPreferences> {
    const { enabled, accepted } = await this.current();
    if (!enabled && !options.force) throw new Error('Location is disabled in preferences.');
    if (!accepted) await this.askForConsent();
    // The consent is saved before the reading, so it stands even if the device then gives no
    // position. A forced call also switches a disabled location back on.
    await this.save(CONSENT);
    return this.updateLocationQuiet(options);
  }

  async updateLocationIfEnabled(options?: LocationOptions): Promise<GeoPoint | null> {
    const { enabled, accepted } = await this.current();
    return enabled && accepted ? (await this.updateLocationQuiet(options)).lastKnown : null;
  }

  /** Reads the position without asking, and so without recording any consent. */
  async updateLocationQuiet({ force, quick }: LocationOptions = {}): Promise<LocationPreferences> {
    const location = await this.current();
    if (!force && isFresh(location.lastKnown)) return location;
    // Waits up to 5 seconds for the first attempt, then up to 10 more for a coarse position. If
    // the second attempt fails too, the error reaches the caller and the old position stays.
    const position = await this.geolocation
      .getCurrentPosition({ enableHighAccuracy: !quick, timeout: 5000 })
      .catch(() =>
        this.geolocation.getCurrentPosition({ enableHighAccuracy: false, timeout: 10_000 }),
      );
    return (await this.save({ lastKnown: pointOf(position) })).location;
  }

  /** Resolves once the server has the change too. */
  async updateLocationPreferences(
    change: Partial<LocationPreferences>,
  ): Promise<LocationPreferences> {
    const { location, written } = await this.save(change);
    await written;
    return location;
  }

  private current(): Promise<LocationPreferences> {
    return firstValueFrom(this.location$);
  }

  /**
   * Wraps the write's promise in an object, because an async method that returned it directly
   * would make its callers wait for the write. The merge is shallow: a new lastKnown replaces the
   * old one whole.
   */
  private async save(change: Partial<LocationPreferences>) {
    await this.current();
    // Read and written in one go, so that two changes in the same tick both count.
    const location = { ...this.preferences.preferences().location, ...change };
    return { location, written: this.preferences.updatePreference('location', location) };
  }

  private async askForConsent(): Promise<void> {
    if (this.asking) throw new Error('Location dialog already active.');
    this.asking = true;
    // Freed on failure as well, or one alert that could not open would block every later question.
    const answer = await this.showQuestion().finally(() => (this.asking = false));
    if (answer === 'yes') return;
    // Closing the alert some other way is no answer, and the question may come again.
    if (answer === 'no') await this.save({ enabled: false });
    throw new Error('User declined.');
  }

  private async showQuestion(): Promise<string | undefined> {
    const alert = await this.alerts.create({
      header: 'Let us use your location?',
      message: 'For local trading, and special events in your area.',
      buttons: [
        { text: 'No', role: 'no' },
        { text: 'Yes', role: 'yes' },
      ],
    });
    // Listens for the dismissal before the alert is presented, so that an early one is not missed.
    const [{ role }] = await Promise.all([alert.onDidDismiss(), alert.present()]);
    return role;
  }
}

/**
 * One non-zero coordinate is enough: latitude 0 with longitude 32 is known, while 0 and 0, or
 * null, gives way to selfReported.
 */
function isKnown(point: GeoPoint | null): boolean {
  return !!(point?.latitude || point?.longitude);
}

function isFresh({ latitude, longitude, timestamp }: GeoPoint): boolean {
  return !!latitude && !!longitude && Time.ageOf(timestamp) < Time.HOUR;
}

function pointOf({ coords: { latitude, longitude }, timestamp }: DevicePosition): GeoPoint {
  // An unreadable timestamp gives NaN, and the current time takes its place.
  const time = new Date(timestamp).getTime() || Date.now();
  return { latitude, longitude, timestamp: new Date(time).toISOString(), address: null };
}

function without<T extends object>(prefix: string, record: T): T {
  return Object.fromEntries(Object.entries(record).filter(([key]) => !key.startsWith(prefix))) as T;
}
