/*
 * Shows a notice with the current currency while the loaded preferences hold no default currency
 * code. It offers two ways out: one button writes the default currency into the preferences, the
 * other leads to the page where the user can choose. The notice goes as soon as the stream of
 * preferences emits a stored code, so no state of its own records that it was answered.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { DEFAULT_CURRENCY, PriceContext } from '#cards/core';
import { PreferencesService } from '#core';
import { NamedRouterLink } from '#navigation';
import { CARDS_PREFERENCES } from '#shell/services';
import { NotificationBlockComponent } from '#ui';

/** Names the currency of the prices until the user has settled on one. */
@Component({
  selector: 'app-currency-notice',
  imports: [IonButton, NamedRouterLink, NotificationBlockComponent],
  template: `
    @if (isUndecided()) {
      <qv-notification-block>
        <div class="notice">
          <div>
            <h2>Default currency — {{ currency() }}.</h2>
            <p>Choose how prices are displayed on all Quivane screens, where applicable.</p>
          </div>
          <div class="buttons">
            <ion-button size="small" fill="outline" (click)="useDefaultCurrency()">
              Keep {{ currency() }}
            </ion-button>
            <ion-button size="small" color="secondary" [namedRouterLink]="cardsPreferences">
              Choose currency
            </ion-button>
          </div>
        </div>
      </qv-notification-block>
    }
  `,
  styles: `
    qv-notification-block {
      --qv-padding: var(--q-3);
      --qv-padding-left: var(--q-4);

      margin: var(--q-2) var(--column-spacing);
    }
    .notice {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--q-2) var(--q-6);
    }
    .buttons {
      display: flex;
      flex-wrap: wrap;
      gap: var(--q-2);
    }
    h2 {
      margin: 0;
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
    }
    p {
      margin: 2px 0 0;
      color: var(--q-text-2);
      font-size: var(--q-type-body);
    }
    ion-button {
      flex: none;
      min-height: var(--q-control);
      margin: 0;
    }
  `,
})
export class CurrencyNoticeComponent {
  private readonly preferences = inject(PreferencesService);
  private readonly prices = inject(PriceContext);
  /**
   * Undefined until the preferences first emit, a state that `isUndecided` has to tell apart from
   * preferences without a currency.
   */
  private readonly stored = toSignal(this.preferences.getPreferences());

  protected readonly cardsPreferences = CARDS_PREFERENCES;
  protected readonly currency = computed(() => `${this.prices.symbol()} ${this.prices.currency()}`);
  /**
   * Preferences that are still loading count as decided, so the notice doesn't flash up for users
   * who chose long ago. Once they are there, a missing `filters`, a missing `general` or an empty
   * code all count as undecided.
   */
  protected readonly isUndecided = computed(() => {
    const stored = this.stored();
    return !!stored && !stored.filters?.general?.defaultCurrencyCode;
  });

  protected useDefaultCurrency(): Promise<void> {
    // The same path that `isUndecided` reads. If the two drift apart, the button no longer makes
    // the notice go.
    const path = 'filters.general.defaultCurrencyCode';
    // A shallow copy goes out, so the shared constant isn't the object that is handed over.
    return this.preferences.updatePreference(path, { ...DEFAULT_CURRENCY });
  }
}
