/*
 * Loads exchange rates and serves them to callers who convert or write amounts. At the start the
 * stored rates, or else the defaults, are published at once; if they are too old, a download
 * replaces and stores them. Everything meets in one subject: the synchronous methods read its
 * current value, while the streams wait for its first configuration and follow later ones. Amounts
 * are held in US dollars, so the user's currency comes in as target for display and as source for
 * input.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  type Observable,
  skip,
} from 'rxjs';
import {
  AuthService,
  LegacyUsersServiceAddress,
  PlatformService,
  type Preferences,
  PreferencesService,
  RestApi,
} from '#core';
import { KeyValueStorages } from '#platform';
import { equal, getOwn, type Nil, shareDistinct, Time } from '#util';
import {
  type ConversionOptions,
  convertAmount,
  formatConverted,
  getCurrencySymbol,
} from './amounts';
import {
  type CurrencyConfig,
  type CurrencyOption,
  DEFAULT_CURRENCY,
  DEFAULT_CURRENCY_CONFIG,
  TICKET_CURRENCY,
} from './currency-config';

type Amount = number | string | Nil;

/** Keeps the exchange rates, and converts amounts into the user's currency and out of it. */
@Service()
export class CurrencyService {
  static readonly DEFAULT_CONFIG = DEFAULT_CURRENCY_CONFIG;
  static readonly DEFAULT_CURRENCY = DEFAULT_CURRENCY;
  /**
   * One day in milliseconds.
   */
  static readonly UPDATE_INTERVAL = 86_400_000;
  static readonly STORAGE_KEY = '_qv_currency_config';

  private readonly api = new RestApi(LegacyUsersServiceAddress);
  private readonly auth = inject(AuthService);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(KeyValueStorages).main;
  private readonly destroyRef = inject(DestroyRef);
  private readonly preferences$ = inject(PreferencesService).getPreferences();

  /**
   * Null until the first update has read the storage. A conversion called before that gets no
   * rates unless its options bring some.
   */
  private readonly published = new BehaviorSubject<CurrencyConfig | null>(null);
  private readonly config$ = this.published.pipe(filter(Boolean), shareDistinct(equal));
  /**
   * A change of preferences and one of rates that come together lead to a single emission, after a
   * timer of zero length. Nothing comes out until both sources have a value.
   */
  private readonly settledChoice$ = combineLatest([this.preferences$, this.config$]).pipe(
    debounceTime(0),
    shareDistinct(),
  );
  /**
   * Has to stand below the injected fields: start() runs at once up to its first await and already
   * uses the platform there.
   */
  private readonly started = this.start();

  readonly getSymbol = getCurrencySymbol;

  /** Resolves after the refresh at the start, whether or not that brought new rates. */
  ready(): Promise<CurrencyConfig> {
    return this.started;
  }

  /** Downloads the rates if they are out of date. Never fails: old rates serve until then. */
  async update(): Promise<CurrencyConfig> {
    // If the download fails, this value is also the result.
    let config = await this.getConfig();
    // Prices are shown at once, however long the network takes.
    this.published.next(config);
    if (!this.updateRequired(config)) return config;
    try {
      // The date comes last, so that it replaces any that the server sent; the age of the rates
      // counts from this device's download.
      config = withTickets({ ...(await this.getServerConfig()), updated: new Date() });
      // By now the variable holds the new rates, so a failed write still returns them.
      await this.saveConfig(config);
    } catch {
      // The next start or update tries again.
    }
    return config;
  }

  /**
   * Prefers the storage, then the published rates, then the defaults. A storage that cannot be
   * read counts as empty.
   */
  async getConfig(): Promise<CurrencyConfig> {
    const stored = await this.storage
      .get<CurrencyConfig>(CurrencyService.STORAGE_KEY)
      .catch(() => null);
    return withTickets(stored ?? this.published.value ?? DEFAULT_CURRENCY_CONFIG);
  }

  getConfig$(): Observable<CurrencyConfig> {
    return this.config$;
  }

  saveConfig(config: CurrencyConfig): Promise<void> {
    // Publishing comes first, so that new rates are in use even when storing them fails.
    this.published.next(config);
    return this.storage.set(CurrencyService.STORAGE_KEY, config);
  }

  async getServerConfig(): Promise<CurrencyConfig> {
    // Throws before any request is sent; update() catches this, and a signed-out user keeps the
    // rates at hand.
    if (!this.auth.isAuthenticated()) throw new Error('Authentication required.');
    const config = await firstValueFrom(this.api.get<CurrencyConfig | null>(['exchange-rates']));
    // A reply such as {} must not get through, or it would be stored over rates that work.
    if (!config?.rates) throw new Error('The reply holds no exchange rates.');
    return config;
  }

  updateRequired(config: Pick<CurrencyConfig, 'updated'> | Nil): boolean {
    return Time.ageOf(config?.updated) > CurrencyService.UPDATE_INTERVAL;
  }

  async getCurrencies(): Promise<CurrencyOption[]> {
    return optionsOf(await this.getConfig());
  }

  getCurrencies$(): Observable<CurrencyOption[]> {
    return this.config$.pipe(map(optionsOf), shareDistinct(equal));
  }

  getCurrencyCode(preferences: Preferences | Nil): string {
    // An empty code falls back to the default too, which ?? would not do.
    return preferences?.filters?.general?.defaultCurrencyCode?.code || DEFAULT_CURRENCY.code;
  }

  getCurrencyCode$(): Observable<string> {
    return this.preferences$.pipe(
      map((preferences) => this.getCurrencyCode(preferences)),
      distinctUntilChanged(),
    );
  }

  convertAmount(amount: Amount, target: string | Nil, options?: ConversionOptions): number {
    return convertAmount(amount, target, this.withRates(options));
  }

  convertAmountByPreference(
    preferences: Preferences | Nil,
    amount: Amount,
    options?: ConversionOptions,
  ): number {
    return this.convertAmount(amount, this.getCurrencyCode(preferences), options);
  }

  /**
   * Converts an amount from the user's currency into US dollars, in which all amounts are stored.
   */
  convertAmountFromPreference(
    preferences: Preferences | Nil,
    amount: Amount,
    options?: ConversionOptions,
  ): number {
    // The user's currency goes in after the options and so overrides a source currency given
    // there. With a euro rate of 2, 10 euros give 5 dollars.
    const sourceCurrency = this.getCurrencyCode(preferences);
    return this.convertAmount(amount, DEFAULT_CURRENCY.code, { ...options, sourceCurrency });
  }

  formatPrice(code: string | Nil, amount: Amount, options?: ConversionOptions): string {
    return formatConverted(code, amount, this.withRates(options));
  }

  formatByPreference(
    preferences: Preferences | Nil,
    amount: Amount,
    options?: ConversionOptions,
  ): string {
    return this.formatPrice(this.getCurrencyCode(preferences), amount, options);
  }

  formatByPreference$(amount: Amount, options?: ConversionOptions): Observable<string> {
    // The emitted rates are not used directly: an emission only triggers the writing, which reads
    // the published rates again through withRates().
    return this.settledChoice$.pipe(
      map(([preferences]) => this.formatByPreference(preferences, amount, options)),
    );
  }

  isValidCode(code: string | Nil, options?: Pick<ConversionOptions, 'config'>): boolean {
    // A rate of zero makes a code invalid, as does a name that objects merely inherit, such as
    // "constructor".
    return !!code && !!getOwn(this.withRates(options).config?.rates, code);
  }

  isValidCode$(
    code: string | Nil,
    options?: Pick<ConversionOptions, 'config'>,
  ): Observable<boolean> {
    return this.config$.pipe(map(() => this.isValidCode(code, options)));
  }

  /**
   * The sign-in state has to be settled before the update, which downloads only for a signed-in
   * user. The first currency code is skipped because the update at the end covers it.
   */
  private async start(): Promise<CurrencyConfig> {
    await this.platform.ready();
    await this.auth.ready();
    // An account may bring its currency to a device that has no rates yet, where dollar amounts
    // would stand behind its symbol until the next start.
    this.getCurrencyCode$()
      .pipe(
        skip(1),
        filter((code) => !this.isValidCode(code)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.update());
    return this.update();
  }

  private withRates(options?: ConversionOptions): ConversionOptions {
    // Rates given by the caller win over the published ones.
    return { ...options, config: options?.config ?? this.published.value };
  }
}

/**
 * Adds tickets at a rate of 1, the same as the US dollar, and replaces a ticket row that is
 * already there. It builds new objects because the shared defaults pass through here as well.
 */
function withTickets(config: CurrencyConfig): CurrencyConfig {
  const { code, name } = TICKET_CURRENCY;
  return {
    ...config,
    currencies: { ...config.currencies, [code]: name },
    rates: { ...config.rates, [code]: 1 },
  };
}

/**
 * Lists the currencies in the order of the rates and drops those without a name. A missing symbol
 * leaves no gap: "EUR - € - Euro", but "CHF - Swiss Franc".
 */
function optionsOf({ rates, currencies }: CurrencyConfig): CurrencyOption[] {
  return Object.keys(rates).flatMap((code) => {
    const name = getOwn(currencies, code);
    const display = [code, getCurrencySymbol(code), name].filter(Boolean).join(' - ');
    return name ? { code, name, display } : [];
  });
}
