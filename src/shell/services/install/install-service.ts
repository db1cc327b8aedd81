/*
 * Offers installation of the web application and tags the account with the ways in which its user
 * reaches it. The start runs once: it waits for the platform, subscribes the tagging, sets up the
 * offers unless the application is installed, and shows a hint on an emulated platform. Offers
 * arrive through the shared install events, and each one passes the permission, settings and
 * snooze checks before the message appears. The message's buttons write the snooze time that the
 * wait for a later offer reads. The shared installed flag is checked again after waits, since it
 * can change meanwhile.
 */
import { DestroyRef, ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import {
  debounceTime,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  type Observable,
  switchMap,
  take,
  timer,
} from 'rxjs';
import {
  AccessService,
  AuthService,
  getQueryParam,
  PlatformService,
  type User,
  UsersClient,
  UserService,
} from '#core';
import { INSTALL_EVENTS } from '#platform';
import { HintsService, ignoreCancel, type PromptOptions, PromptsService } from '#ui';
import { Numbers, Time } from '#util';
import { BrowserService } from '../links';
import { DECLINE_QUESTION, EMULATION_QUESTION, SAFARI_INSTRUCTIONS } from './install-prompts';

const EMULATION_HINT = 'install.service.m1-detected.0';
/**
 * An account must stay unchanged for this long before it is tagged.
 */
const USER_QUIET_MS = 5000;
const SETTINGS_QUIET_MS = 1000;
const INSTRUCTIONS_DELAY_MS = 3000;
/**
 * Even a snooze that ended long ago waits this long, so an offer does not appear at once.
 */
const MIN_WAIT_MS = 5000;
/** A timer that is set for longer fires at once. */
const MAX_WAIT_MS = 2 ** 31 - 1;

/** Offers to install the application, and notes on the account how the user reaches it. */
@Service()
export class InstallService {
  private readonly events = inject(INSTALL_EVENTS);
  private readonly platform = inject(PlatformService);
  private readonly auth = inject(AuthService);
  private readonly access = inject(AccessService);
  private readonly user = inject(UserService);
  private readonly users = inject(UsersClient);
  private readonly prompts = inject(PromptsService);
  private readonly hints = inject(HintsService);
  private readonly browser = inject(BrowserService);
  private readonly errors = inject(ErrorHandler);
  private readonly life = inject(DestroyRef);
  /**
   * Kept after the first call, also when the start fails, so the streams are not subscribed twice.
   */
  private started?: Promise<void>;

  readonly appInstalled$ = this.events.installed.pipe(distinctUntilChanged());
  readonly installAvailable$ = this.events.prompts.asObservable();

  /**
   * The close button in showOffer names its icon by a string, which ionicons resolves through this
   * registration.
   */
  constructor() {
    addIcons({ close });
  }

  init(): Promise<void> {
    return (this.started ??= this.start());
  }

  /** Shows the browser's install dialog, as soon as the browser offers one. */
  async install(): Promise<void> {
    // The offer may come much later than the call, hence the second look at the installed flag
    // before the dialog opens.
    const offer = await firstValueFrom(this.installAvailable$);
    if (this.events.installed.value) return;
    await offer.prompt();
    // The offer made for Safari in offerInstalling has a prompt but no userChoice. The result is
    // then undefined, and the installed flag stays as it was.
    if ((await offer.userChoice)?.outcome === 'accepted') this.events.installed.next(true);
  }

  /**
   * A signed-in user is left in peace for three months, a visitor for three weeks.
   */
  snooze(): void {
    const pause = 3 * (this.auth.isAuthenticated() ? Time.MONTH : Time.WEEK);
    this.user.setPwaInstallSnoozed(Time.offset(pause));
  }

  /** Runs the action once the snooze has ended, unless the user may not or will not install. */
  async performSnoozableAction(
    action: () => unknown,
    { key = 'installSnoozed' }: { key?: string } = {},
  ): Promise<void> {
    // The permission check depends on who is signed in, so authentication has to settle first.
    await this.auth.ready();
    if (!this.access.can(this.access.actions.general.INSTALL_PWA)) return;
    const settings$ = this.user.query.select(({ settings }) => settings.pwa);
    // Takes the settings once they have been quiet for a second, so that a value which is about to
    // be replaced does not decide. The result is undefined if the service ends first, and the
    // action is then dropped.
    const settings = await this.first(settings$.pipe(debounceTime(SETTINGS_QUIET_MS)));
    if (!settings || settings.installDeclined) return;
    const due = Numbers.ensureInteger(Reflect.get(settings, key), 0);
    // The wait is kept between the two limits. A snooze that ends in 120000 ms waits just that
    // long, while a due time of 0 gives a negative difference and so waits 5000 ms.
    const wait = Math.min(Math.max(due - Date.now(), MIN_WAIT_MS), MAX_WAIT_MS);
    // The timer emits 0, which is falsy, so the test must be against undefined. That value means
    // the service ended during the wait.
    if ((await this.first(timer(wait))) !== undefined) await action();
  }

  private async start(): Promise<void> {
    await this.platform.ready();
    this.tagUsers();
    if (!this.platform.isInstalled()) this.offerInstalling();
    if (!this.platform.isEmulated()) return;
    // The hint's callback returns nothing to wait for, so failures of the recommendation go to the
    // error handler through report.
    await this.hints.show(EMULATION_HINT, () => this.report(this.recommendWebApp()));
  }

  private tagUsers(): void {
    // The order matters. Comparing ids drops mere updates of the same account, and the empty value
    // of a sign-out must reach the debounce before it is filtered. If a user signs in and out
    // again within 2 seconds, the sign-out replaces the waiting user and nobody is tagged.
    const settledUser$ = this.auth.rawAuthenticatedUser$.pipe(
      distinctUntilChanged((a, b) => a?.id === b?.id),
      debounceTime(USER_QUIET_MS),
      filter(Boolean),
    );
    // Without take(1), accounts that sign in later would get the installation tag as well.
    const installer$ = this.appInstalled$.pipe(
      filter(Boolean),
      switchMap(() => this.auth.authenticatedUser$.pipe(take(1))),
    );
    this.follow(settledUser$, (user) => this.tag(user, this.accessTags()));
    this.follow(installer$, (user) => this.tag(user, ['installed-pwa']));
  }

  /**
   * Evaluated when the user is tagged, not at the start. A PWA opened with the pwa query parameter
   * gets both installed-pwa and accessed-pwa; without the parameter it gets only the first of the
   * two.
   */
  private accessTags(): string[] {
    const isPwa = this.platform.isPwa();
    return [
      'accessed-unified',
      ...(this.platform.isNative() ? ['installed-native'] : []),
      ...(isPwa ? ['installed-pwa'] : []),
      ...(isPwa && getQueryParam('pwa') != null ? ['accessed-pwa'] : []),
      `platform-${this.platform.getMode()}`,
    ];
  }

  /** Tags that did not arrive are sent again at the next start. */
  private tag(user: User, tags: string[]): void {
    this.users.tagUserIfRequired(user, tags).subscribe({ error: () => undefined });
  }

  /**
   * A refusal dismisses the hint. After consent the hint is reset only once the browser has
   * opened; if opening fails, the reset is skipped and the error goes to report.
   */
  private async recommendWebApp(): Promise<void> {
    if (!(await this.confirms(EMULATION_QUESTION))) return this.hints.dismiss(EMULATION_HINT);
    await this.browser.openQuivaneInBrowser('/about');
    await this.hints.reset(EMULATION_HINT);
  }

  private offerInstalling(): void {
    // Safari makes no offer of its own.
    if (this.platform.isSafari() && this.platform.isMobileWeb()) {
      // Imitates the browser's offer, so that install() can treat both alike. Reading the
      // instructions to the end starts a snooze; cancelling them does not.
      const prompt = () =>
        this.prompts
          .notifyMessageAlert(SAFARI_INSTRUCTIONS)
          .then(() => this.snooze(), ignoreCancel);
      // The subscription to the offers follows below, but is in place long before this timer
      // fires.
      this.follow(timer(INSTRUCTIONS_DELAY_MS), () => this.events.prompts.next({ prompt }));
    }
    this.follow(this.installAvailable$, () => {
      if (!this.events.installed.value) {
        this.report(this.performSnoozableAction(() => this.showOffer()));
      }
    });
  }

  private async showOffer(): Promise<void> {
    // The browser's own menu may have been used during the wait.
    if (this.events.installed.value) return;
    // The short snooze is written before the installation starts, so that another offer does not
    // come up right beside the browser's dialog.
    const accept = () => {
      this.user.setPwaInstallSnoozed(Time.offset(Time.MINUTE));
      this.report(this.install());
    };
    await this.prompts.notifyMessage({
      header: this.platform.is('desktop')
        ? 'Install Quivane for Desktop'
        : 'Install the Quivane App',
      position: 'bottom',
      translucent: true,
      color: 'button',
      duration: 0,
      buttons: [
        { text: 'Install', handler: accept },
        {
          icon: 'close',
          side: 'start',
          htmlAttributes: { 'aria-label': 'Close' },
          handler: () => this.report(this.decline()),
        },
      ],
    });
  }

  /**
   * Proceeding snoozes for the usual weeks or months. A cancelled question sets the snooze without
   * an end time, and UserService decides what that stores.
   */
  private async decline(): Promise<void> {
    if (await this.confirms(DECLINE_QUESTION)) this.snooze();
    else this.user.setPwaInstallSnoozed();
  }

  /**
   * Turns a cancelled question into undefined, so that callers can simply test the result.
   */
  private confirms(question: PromptOptions): Promise<true | undefined> {
    return this.prompts.verifyProceed(question).then(() => true, ignoreCancel);
  }

  /**
   * Runs after the constructor, outside the injection context, so takeUntilDestroyed must be given
   * the DestroyRef.
   */
  private follow<T>(stream$: Observable<T>, next: (value: T) => void): void {
    stream$.pipe(takeUntilDestroyed(this.life)).subscribe(next);
  }

  /** Gives nothing when the service ends first. */
  private first<T>(stream$: Observable<T>): Promise<T | undefined> {
    // Without the default value, firstValueFrom would reject with an EmptyError when the stream
    // ends early.
    return firstValueFrom(stream$.pipe(takeUntilDestroyed(this.life)), { defaultValue: undefined });
  }

  /**
   * For work that nobody awaits: a failure would otherwise end as an unhandled rejection.
   */
  private report(work: Promise<unknown>): void {
    work.catch((error: unknown) => this.errors.handleError(error));
  }
}
