/*
 * Account preferences pass through to the preferences service, while device settings are written
 * straight into the user store. Each device change ends in one private method that merges it over
 * the current settings, so the image cache and the install state do not overwrite each other.
 */
import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { Time } from '#util';
import type { UnstampedPreferences } from './preference-copies';
import { PreferencesService } from './preferences-service';
import { UserQuery } from './user-query';
import {
  IMAGE_CACHE_MODES,
  type ImageCacheFeature,
  type ImageCacheMode,
  type ImageCacheSettings,
  type PwaSettings,
  type UserState,
  UserStore,
} from './user-store';

const SNOOZE_DAYS = 5;

/** The user's preferences, and the settings that stay on this device. */
@Service()
export class UserService {
  private readonly preferences = inject(PreferencesService);
  private readonly store = inject(UserStore);
  readonly query = inject(UserQuery);

  /**
   * Takes off the `updated` stamp, so what is loaded has the same shape that updatePreferences
   * accepts.
   */
  loadPreferences$(): Observable<UnstampedPreferences> {
    return this.preferences.getPreferences().pipe(map(({ updated, ...rest }) => rest));
  }

  updatePreferences(preferences: UnstampedPreferences): Promise<void> {
    return this.preferences.savePreferences(preferences);
  }

  setPwaInstallDeclined(installDeclined = true): void {
    this.setPwa({ installDeclined, installSnoozed: Date.now() });
  }

  setPwaInstallSnoozed(until = Time.offset(SNOOZE_DAYS * Time.DAY)): void {
    this.setPwa({ installDeclined: false, installSnoozed: until.getTime() });
  }

  setPwa(pwa: PwaSettings): void {
    this.updateSettings({ pwa: { ...pwa } });
  }

  updateImageCacheFeatures(feature: ImageCacheFeature, mode: ImageCacheMode): void {
    const entry = `${feature}_${mode}`;
    // Checked before the store is touched, so an unknown mode leaves the settings as they were.
    if (!IMAGE_CACHE_MODES.includes(mode)) {
      throw new Error(`Unsupported image cache feature mode: [${entry}]`);
    }
    const current = this.store.getValue().settings.imageCache?.features ?? [];
    // Setting decks to none on [cards_all, decks_mine] gives [decks_none, cards_all]. The new
    // entry goes first because UserQuery, asked without a feature, takes the first entry as the
    // mode set last.
    const others = current.filter((other) => !other.startsWith(feature));
    this.setImageCache({ features: [entry, ...others] });
  }

  setImageCache(imageCache: ImageCacheSettings): void {
    this.updateSettings({ imageCache: { ...imageCache } });
  }

  private updateSettings(change: Partial<UserState['settings']>): void {
    this.store.update({ settings: { ...this.store.getValue().settings, ...change } });
  }
}
