/*
 * Feeds the template of the card settings from the base class's preferences signal, the card
 * query, the column size service and the currency and price services. The toggles and the currency
 * choice go out through savePrefs, while the card size goes to its own store. Signals made from
 * streams can be undefined before the first value, so the computed values built on them fall back
 * or stay undefined until then. Opening the page also requests the exchange rates, and a method
 * can repeat that request behind a spinner.
 */
import { Component, computed, inject, resource } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { linkOutline, refresh, unlinkOutline } from 'ionicons/icons';
import { PriceComponent } from '#cards/components';
import {
  CardsQuery,
  CardsService,
  type CurrencyOption,
  CurrencyService,
  PriceService,
  TICKET_CURRENCY,
} from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { signalOf } from '#platform';
import { COLUMN_SIZES, type ColumnSize, ColumnSizeService } from '#shell/frame';
import {
  ChoiceRowComponent,
  NotificationBlockComponent,
  PromptsService,
  SelectableComponent,
  SelectableValueTemplateDirective,
  ToggleRowComponent,
} from '#ui';
import { PreferencesFrameComponent } from '../preferences-frame-component';
import { PreferencesPage } from '../preferences-page';

/** How cards and prices are shown. */
@Component({
  selector: 'app-preferences-cards',
  imports: [
    ChoiceRowComponent,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    NotificationBlockComponent,
    PreferencesFrameComponent,
    PriceComponent,
    SelectableComponent,
    SelectableValueTemplateDirective,
    ToggleRowComponent,
  ],
  templateUrl: './preferences-cards-page.html',
  styleUrl: '../preferences-page.css',
  styles: `
    .link {
      margin-inline-start: var(--q-1);
      color: var(--q-text-3);
      vertical-align: middle;
    }
    .link.on {
      color: var(--q-text);
    }
    ion-item > qv-selectable[slot='end'] {
      max-width: 60%;
      margin-inline: var(--q-2) 0;
      font-size: var(--q-type-control);
    }
  `,
})
export class PreferencesCardsPage extends PreferencesPage {
  /**
   * The event for changes that name none of their own. The currency choice passes a different one.
   */
  protected readonly event = 'cards-prefs-updated';

  private readonly access = inject(AccessService);
  private readonly columns = inject(ColumnSizeService);
  private readonly money = inject(CurrencyService);
  private readonly prices = inject(PriceService);
  private readonly prompts = inject(PromptsService);
  private readonly query = inject(CardsQuery);
  private readonly params = toSignal(inject(ActivatedRoute).queryParamMap);
  protected readonly cards = inject(CardsService);

  /**
   * Taken from the page's query string. It is null when the parameter is absent, which the frame's
   * input accepts.
   */
  protected readonly backHref = computed(() => this.params()?.get('detailBackHref'));
  protected readonly searchFilterScope = signalOf(this.query.selectSearchFiltersScope$);
  protected readonly hidesWarnings = signalOf(this.query.selectRemoveContentWarnings$);
  protected readonly columnSize = this.columns.columnSize;
  protected readonly columnSizeOptions = COLUMN_SIZES;
  protected readonly canAdjustCardSize = computed(() =>
    this.access.can(ACCESS_ACTIONS.cards.GENERAL.ADJUST_SIZE),
  );

  /**
   * Undefined until the service first emits, which hasRates treats as an empty list. Dollars and
   * tickets alone count as 1 there, so it stays false; one more currency makes 2 and turns it
   * true.
   */
  protected readonly currencies = toSignal(this.money.getCurrencies$());
  /** Only signed-in users get the rates, so somebody who has just signed in has none yet. */
  protected readonly firstUpdate = resource({ loader: () => this.money.update() });
  /** Dollars and tickets are built in, and on the list without any rates. */
  protected readonly hasRates = computed(
    () => (this.currencies() ?? []).filter(({ code }) => code !== TICKET_CURRENCY.code).length > 1,
  );

  private readonly sources = signalOf(this.prices.priceSources$);
  protected readonly priceConfig = toSignal(this.prices.priceConfig$);
  protected readonly sourceIds = computed(() => this.sources().map(({ value }) => value));
  /**
   * Empty until a price configuration has arrived. The points belong to its provider, so they
   * change with the price source.
   */
  protected readonly pointValues = computed(() => this.priceConfig()?.provider.getPoints() ?? []);
  protected readonly pricePointDesc = computed(
    () => this.pointOf(this.priceConfig()?.preferredPoint)?.desc,
  );
  /**
   * Falls back to the id itself when no provider is found, so that the row still shows something.
   */
  protected readonly sourceName = (id: string) => this.prices.getProvider(id)?.getName() ?? id;
  /**
   * Reads the price configuration through pointOf, so a template that calls it is redrawn when the
   * source changes.
   */
  protected readonly pointName = (value: string) => this.pointOf(value)?.name ?? value;

  constructor() {
    super();
    // Registers the icons under these names, without which ion-icon couldn't find them by name.
    addIcons({ linkOutline, refresh, unlinkOutline });
  }

  protected togglePreferOriginalPrintings(isOn: boolean): void {
    this.savePrefs('filters.cards.preferOriginal', isOn);
  }

  protected toggleFullImageView(isOn: boolean): void {
    this.savePrefs('filters.cards.showFullCard', isOn);
  }

  /**
   * The third argument replaces the page's own event, so that analytics can tell a currency change
   * from the others.
   */
  protected saveCurrencyCode(currency: CurrencyOption): void {
    this.savePrefs('filters.general.defaultCurrencyCode', currency, 'cards-currency-code-updated');
  }

  /**
   * Bypasses savePrefs, so this method neither records an event nor writes an account preference.
   */
  protected updateColumnSize(columnSize: ColumnSize): void {
    this.columns.store$.update({ columnSize });
  }

  /**
   * Calls update() directly instead of reloading firstUpdate, whose status therefore stays that of
   * the first request. Success shows through the currencies signal.
   */
  protected async updateCurrencies(): Promise<void> {
    await this.prompts.doInSpinner(() => this.money.update(), { message: 'Loading currencies...' });
  }

  private pointOf(value: string | undefined) {
    return this.priceConfig()?.provider.getPoint(value);
  }
}
