/*
 * Starts push reception once, then keeps it in step with the user's preference and the platform's
 * permission. start() adopts the first supported provider and then follows preference changes and
 * resumes, which lead to the shared permission flow or to a deactivation. Messages of the adopted
 * provider pass through processMessage() to the handler. setState() merges results into one
 * BehaviorSubject: code here reads its current value, readers outside get the debounced state$.
 * Whatever start() awaits must not itself wait for ready(), or the start would wait for itself.
 */
import { DestroyRef, ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  debounceTime,
  distinctUntilChanged,
  firstValueFrom,
  map,
  merge,
  type Observable,
  shareReplay,
  skip,
  startWith,
} from 'rxjs';
import { DynamicStore, PlatformService, PreferencesService } from '#core';
import { ignoreCancel, PromptsService } from '#ui';
import { TaskQueue } from '#util';
import { debugNotifications } from './debug-notifications';
import { NativePushProvider } from './native-push-provider';
import type { NotificationState } from './notification-state';
import type { PushMessage } from './push-message';
import { PushMessageHandler } from './push-message-handler';
import type { PushProvider } from './push-provider';
import { PushTokenRegistration } from './push-token-registration';
import { WebPushProvider } from './web-push-provider';

const STATE_QUIET_MS = 200;
const PREFERENCE_QUIET_MS = 1000;

/**
 * Decides whether the user gets push notifications: picks the provider, asks for consent and
 * permission, and follows the preference. Every operation waits for the start.
 */
@Service()
export class NotificationService {
  private readonly platform = inject(PlatformService);
  private readonly preferences = inject(PreferencesService);
  private readonly prompts = inject(PromptsService);
  private readonly messages = inject(PushMessageHandler);
  private readonly tokens = inject(PushTokenRegistration);
  private readonly errors = inject(ErrorHandler);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Tried in this order by start(), which keeps the first supported one, so the native provider
   * goes before the web one.
   */
  private readonly providers: PushProvider[] = [
    inject(NativePushProvider),
    inject(WebPushProvider),
  ];
  /**
   * False stands for a question not yet asked as well as for a refusal.
   */
  private readonly store = DynamicStore.createStore({
    name: 'notification-service-ui',
    persistent: true,
    initialState: { accepted: false },
  });
  private readonly state = new BehaviorSubject<NotificationState>({
    supported: false,
    settings: false,
    granted: false,
    enabled: false,
    accepted: false,
    active: false,
    initialized: false,
  });
  /**
   * A missing pushEnabled counts as on, but missing notifications count as off: {} gives true,
   * undefined gives false.
   */
  private readonly pushEnabled$ = this.preferences.preferences$.pipe(
    map(({ notifications }) => !!notifications && notifications.pushEnabled !== false),
  );
  /** Activations and deactivations: a slow token request must not outlast a switching off. */
  private readonly switching = new TaskQueue();
  private provider?: PushProvider;
  private started?: Promise<void>;
  private permissionFlow?: Promise<void>;

  /** The state, once it has stood still for 200 ms. */
  readonly state$ = this.state.pipe(
    debounceTime(STATE_QUIET_MS),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  constructor() {
    this.follow(this.store.query.select('accepted'), (accepted) => this.setState({ accepted }));
  }

  init(): Promise<void> {
    return this.ready();
  }

  ready(): Promise<void> {
    return (this.started ??= this.start());
  }

  /** Reads again what the user can change in the platform's settings. */
  async refreshState(): Promise<NotificationState> {
    const provider = await this.getProvider();
    if (provider) {
      // The three answers are awaited before setState() reads the current state, so a change made
      // to other fields meanwhile isn't overwritten with an old value.
      this.setState({
        settings: await provider.isSettingsSupported(),
        granted: await provider.isPermissionGranted(),
        supported: await provider.isPlatformSupported(),
      });
    }
    return this.state.value;
  }

  /** Starts the permission flow without waiting for the user. */
  async enable(): Promise<void> {
    await this.ready();
    this.requestPermission().catch((error: unknown) => this.errors.handleError(error));
  }

  async disable(): Promise<void> {
    const provider = await this.getProvider();
    if (provider) await this.deactivate(provider);
  }

  /** Asks whatever is still needed, and activates the provider. Concurrent calls share one flow. */
  requestPermission(): Promise<void> {
    // Cleared when the flow ends, failed or not, so that a later call asks anew instead of getting
    // the old outcome.
    return (this.permissionFlow ??= this.runPermissionFlow().finally(() => {
      this.permissionFlow = undefined;
    }));
  }

  async isSettingsSupported(): Promise<boolean> {
    return (await this.getProvider())?.isSettingsSupported() ?? false;
  }

  async openSettings(): Promise<void> {
    if (await this.isSettingsSupported()) await this.provider?.openSettings();
  }

  async isAvailable(): Promise<boolean> {
    return !!(await this.getProvider());
  }

  async isAccepted(): Promise<boolean> {
    await this.ready();
    return this.store.getValue().accepted;
  }

  async isEnabled(): Promise<boolean> {
    await this.ready();
    return firstValueFrom(this.pushEnabled$);
  }

  async processMessage(message: PushMessage | null | undefined): Promise<void> {
    await this.ready();
    await this.messages.handle(message);
  }

  private async start(): Promise<void> {
    await this.platform.ready();
    const enabled = await firstValueFrom(this.pushEnabled$);
    this.setState({ enabled });
    for (const provider of this.providers) {
      if (!(await provider.isPlatformSupported())) continue;
      await this.adopt(provider, enabled);
      break;
    }

    // Lets only real changes through. With enabled true, a switch to false and back within 1000 ms
    // leaves just true, which equals the value put in front and is dropped; a lasting false
    // passes. skip(1) removes the value put in front, which adopt() has dealt with already.
    const changes$ = this.pushEnabled$.pipe(
      debounceTime(PREFERENCE_QUIET_MS),
      startWith(enabled),
      distinctUntilChanged(),
      skip(1),
    );
    this.follow(changes$, (isOn) => this.onPreferenceChange(isOn));
    this.follow(this.platform.resume$, () => this.onResume());
    this.setState({ initialized: true });
  }

  private async adopt(provider: PushProvider, enabled: boolean): Promise<void> {
    this.setState({ supported: true, settings: await provider.isSettingsSupported() });
    this.provider = provider;
    const performed$ = provider.actionPerformed$.pipe(map(({ notification }) => notification));
    // Subscribed before provider.ready(), since the subjects don't replay and a message arriving
    // during the start would be lost. processMessage() holds it until the start is over.
    this.follow(merge(provider.messageReceived$, provider.messageClicked$, performed$), (message) =>
      this.processMessage(message),
    );
    const registration = this.tokens.follow(provider);
    this.destroyRef.onDestroy(() => registration.unsubscribe());

    await provider.ready();
    const granted = await provider.isPermissionGranted();
    this.setState({ granted });
    // Nobody is asked during the start. activate() is called directly below, because enable()
    // waits for ready(), which can't settle before this method ends.
    if (!enabled || !granted) return;
    // Offline there is no token. Messages are still handled, and the permission flow tries again.
    await this.activate(provider).catch((error: unknown) => this.errors.handleError(error));
  }

  private async onPreferenceChange(enabled: boolean): Promise<void> {
    this.setState({ enabled });
    await (enabled ? this.enable() : this.disable());
  }

  private async onResume(): Promise<void> {
    // Taken before refreshState(), which overwrites granted. Permission given in the settings
    // turns false into true and starts the flow, which still ends early if the preference is off;
    // withdrawn permission deactivates.
    const before = this.state.value;
    const { granted } = await this.refreshState();
    if (granted !== before.granted) await (granted ? this.enable() : this.disable());
  }

  private async runPermissionFlow(): Promise<void> {
    const provider = await this.getProvider();
    if (!provider || !(await this.isEnabled())) return;
    await provider.ready();
    if (await provider.isPermissionGranted()) {
      await this.activate(provider);
      this.setState({ granted: true });
      return;
    }
    // A stored yes skips the question. A no ends the flow with the provider switched off, and the
    // platform's own question remains unasked.
    if (!this.store.getValue().accepted && !(await this.askForConsent())) {
      this.setState({ enabled: false });
      await this.deactivate(provider);
      return;
    }

    const granted = await provider.requestPermission();
    if (granted) await this.activate(provider);
    else if (await provider.isSettingsSupported()) await this.offerSettings(provider);
    // Spreading false adds nothing, so with permission granted, active keeps what activate() has
    // set; without it, active becomes false.
    this.setState({ enabled: true, granted, ...(!granted && { active: false }) });
  }

  /** Our own question, ahead of the platform's, which can be asked only once. Stores the answer. */
  private async askForConsent(): Promise<boolean> {
    const question = this.prompts.verifyProceed({
      header: 'Let us send you notifications?',
      message:
        'For price alerts, deck insights & recommendations, banned & restricted cards, and other useful things.',
      cancelLabel: 'No',
      proceedLabel: 'Yes',
    });
    const accepted = !!(await question.then(() => true, ignoreCancel));
    this.store.update({ accepted });

    const current = this.preferences.preferences();
    // notifications is present here: the flow gets this far only after isEnabled() gave true,
    // which a missing one prevents.
    const { pushAccepted, pushEnabled } = current.notifications;
    // Saves only on a difference. An absent pushEnabled counted as on until now, but it differs
    // from true and is written out.
    if (pushAccepted !== accepted || pushEnabled !== accepted) {
      void this.preferences.savePreferences({
        ...current,
        notifications: { ...current.notifications, pushAccepted: accepted, pushEnabled: accepted },
      });
    }
    return accepted;
  }

  /**
   * Doesn't learn what the user changes in the settings; onResume() compares the permission when
   * the application comes back.
   */
  private async offerSettings(provider: PushProvider): Promise<void> {
    const question = this.prompts.verifyProceed({
      header: `Enable ${this.platform.getPlatformName()} notifications?`,
      message: "Your device's notification system settings are currently turned off.",
      cancelLabel: 'No',
      proceedLabel: 'Go to settings',
    });
    await question.then(() => provider.openSettings(), ignoreCancel);
  }

  /**
   * active changes once the provider has answered: to false if it couldn't start, while a failure
   * leaves the old value.
   */
  private activate(provider: PushProvider): Promise<void> {
    return this.switching.run(async () => this.setState({ active: await provider.activate() }));
  }

  private deactivate(provider: PushProvider): Promise<unknown> {
    return this.switching.run(() => {
      // Set first, so that active is false even if the provider's deactivation fails.
      this.setState({ active: false });
      return provider.deactivate();
    });
  }

  private async getProvider(): Promise<PushProvider | undefined> {
    await this.ready();
    return this.provider;
  }

  private setState(changes: Partial<NotificationState>): void {
    debugNotifications('PUSH', changes);
    // Merges into the latest value, so callers name just the fields they change.
    this.state.next({ ...this.state.value, ...changes });
  }

  /** Calls `react` for every value. A failure is reported, and doesn't end the subscription. */
  private follow<T>(values$: Observable<T>, react: (value: T) => Promise<void> | void): void {
    // Values aren't queued: the reaction to one may still be running when the next arrives.
    values$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((value) => {
      react(value)?.catch((error: unknown) => this.errors.handleError(error));
    });
  }
}
