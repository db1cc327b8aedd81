import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PreferencesService, TrackingService } from '#core';

/** The base of the pages that show and write the account's preferences. */
export abstract class PreferencesPage {
  /** The analytics event that a change on this page records. */
  protected abstract readonly event: string;

  private readonly preferences = inject(PreferencesService);
  private readonly tracking = inject(TrackingService);

  protected readonly prefs = toSignal(this.preferences.getPreferences());

  /** Writes one dotted path, such as "filters.cards.showFullCard". */
  protected savePrefs(path: string, value: unknown, event = this.event): void {
    void this.tracking.track(event, { category: 'manage-preferences', label: value });
    void this.preferences.updatePreference(path, value);
  }
}
