/*
 * Loads the messenger's script at the first request to open the chat, boots it for the current
 * user and then keeps it in step with sign-ins, sign-outs and navigation. Requests to show it go
 * through `open`, which marks the chat as showing and starts the progress bar before it waits for
 * `ready`. The messenger's own events come back through the listeners and end the bar, clear the
 * mark or pass on the unread count.
 */
import { DestroyRef, ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { BehaviorSubject, filter, map, merge } from 'rxjs';
import { RequestProgress } from '#navigation';
import {
  AuthService,
  ClientIdService,
  Environment,
  PlatformService,
  ScriptLoaderService,
  type UserRecord,
} from '#core';
import {
  type FeedbackOptions,
  type FeedbackProvider,
  FeedbackService,
  VersionService,
} from '#shell/services';
import { Time, Timer } from '#util';
import { CHAT_MESSENGER } from './chat-messenger';

const PLACEMENT = { alignment: 'right', horizontal_padding: 20, vertical_padding: 20 };
/** The messenger takes no requests while it boots, and does not say when it has. */
const BOOT_MS = 3500;

/** The support team's messenger, always in the name of whoever is signed in. Off without its id. */
@Service()
export class SupportChatService implements FeedbackProvider {
  private readonly messenger = inject(CHAT_MESSENGER);
  private readonly scripts = inject(ScriptLoaderService);
  private readonly auth = inject(AuthService);
  private readonly clientIds = inject(ClientIdService);
  private readonly platform = inject(PlatformService);
  private readonly version = inject(VersionService);
  private readonly progressBar = inject(RequestProgress);
  private readonly router = inject(Router);
  private readonly errors = inject(ErrorHandler);
  private readonly life = inject(DestroyRef);
  private readonly unread = new BehaviorSubject(0);
  /**
   * The one start that all callers share, kept while it runs and after it has succeeded.
   */
  private started?: Promise<boolean>;
  /**
   * Tells what the user has asked for, not what is on the screen: true from the request on, even
   * while the script still loads.
   */
  private isShowing = false;
  private finishBar?: () => void;

  readonly isEnabled = !!Environment.SUPPORT_CHAT_ID;
  readonly unreadCount$ = this.unread.asObservable();

  constructor() {
    if (this.isEnabled) inject(FeedbackService).registerFeedbackProvider(this);
  }

  /** Tells whether the messenger runs. One that could not be loaded is tried again next time. */
  async ready(): Promise<boolean> {
    // `??=` lets a call during the boot join the start under way. A second one would subscribe to
    // the user and the router twice.
    const isRunning = this.isEnabled && (await (this.started ??= this.start()));
    if (!isRunning) this.started = undefined;
    return isRunning;
  }

  show({ message }: FeedbackOptions = {}): Promise<void> {
    return message ? this.showNewMessage(message) : this.open(() => this.messenger.show());
  }

  showNewMessage(text?: string | null): Promise<void> {
    return this.open(() => this.messenger.showNewMessage(text ?? ''));
  }

  /** Does not wait for the messenger to confirm: one that never loaded would not. */
  hide(): void {
    this.onHidden();
    this.messenger.hide();
  }

  visible(): boolean {
    return this.isShowing;
  }

  /**
   * The fields of the user are left out altogether for a visitor. Times go out in seconds, and a
   * missing or unreadable `created` becomes 0, since `Date.parse` gives NaN for it.
   */
  getIntercomParams(clientId: string | undefined, { user }: { user?: UserRecord | null } = {}) {
    return {
      app_client_uuid: clientId,
      app_platforms: this.platform.platforms().join(','),
      app_version: this.version.getVersionString(),
      app_build_time: this.version.getBuildTime().getTime() / Time.SECOND,
      app_resolution: JSON.stringify(this.version.getDeviceInfo()),
      ...(user && {
        created_at: (Date.parse(user.created ?? '') || 0) / Time.SECOND,
        user_hash: user.hash,
        user_id: user.id,
        name: user.profile?.name,
        email: user.local?.email,
        phone: user.profile?.phone,
        web_sessions: user.logins,
      }),
    };
  }

  private async start(): Promise<boolean> {
    const { SUPPORT_CHAT_ID: app_id, SUPPORT_CHAT_SCRIPT_URL } = Environment;
    // Waits to learn who is signed in, so that the first boot has the right user. A failure here
    // does not keep the chat from starting.
    await this.auth.ready().catch(() => undefined);
    const script = SUPPORT_CHAT_SCRIPT_URL + encodeURIComponent(app_id);
    // Leaves before anything is subscribed, so a later try does not double the subscriptions
    // below.
    if (!(await this.scripts.loadScripts(script, { async: true }))) return false;
    // The chat also starts without a client id: the error is reported, and the id is then
    // undefined.
    const clientId = await this.clientIds
      .getClientId()
      .catch((error: unknown) => void this.errors.handleError(error));
    const boot = (user: UserRecord | null) =>
      this.messenger.start({ app_id, ...PLACEMENT, ...this.getIntercomParams(clientId, { user }) });

    boot(this.auth.getUser());
    // A sign-out becomes null, which boots the messenger for a visitor. The old session is shut
    // down first, so that the two do not mix.
    merge(this.auth.authenticated$, this.auth.deauthenticated$.pipe(map(() => null)))
      .pipe(takeUntilDestroyed(this.life))
      .subscribe((user) => {
        this.messenger.shutDown();
        boot(user);
      });
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        takeUntilDestroyed(this.life),
      )
      .subscribe(() => this.messenger.update());
    this.messenger.listen({
      shown: () => this.finishBar?.(),
      hidden: () => this.onHidden(),
      unreadCountChanged: (count) => this.unread.next(count),
    });
    // Holds `ready` back until the boot should be over. The listeners are already in place by
    // then.
    return Timer.fn(() => true, BOOT_MS);
  }

  private async open(reveal: () => void): Promise<void> {
    // A chat that is already open sends no "shown" event, and only that event ends the progress
    // bar.
    if (!this.isShowing) this.finishBar = this.progressBar.start();
    // Set before the wait, so that `hide` can clear it meanwhile and the check at the end then
    // reveals nothing.
    this.isShowing = true;
    if (!(await this.ready())) this.onHidden();
    // The user may have gone back during the wait.
    if (this.isShowing) reveal();
  }

  /**
   * Serves the messenger's event, a call of `hide` and a failed start alike, so the bar also ends
   * when no "shown" ever comes.
   */
  private onHidden(): void {
    this.isShowing = false;
    this.finishBar?.();
  }
}
