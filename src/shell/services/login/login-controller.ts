import { ErrorHandler, inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import {
  AuthService,
  LegacyUserService,
  PlatformService,
  TrackingService,
  UnsentItems,
  type User,
} from '#core';
import type { IdentityProviderName } from '#platform';
import { PromptsService } from '#ui';
import { LoginModal } from './login-modal';
import type { LoginOptions } from './login-options';

const category = 'authentication';

/** Signs in and out from anywhere in the application, and tells the caller how it ended. */
@Service()
export class LoginController {
  private readonly platform = inject(PlatformService);
  private readonly auth = inject(AuthService);
  private readonly prompts = inject(PromptsService);
  private readonly users = inject(LegacyUserService);
  private readonly tracking = inject(TrackingService);
  private readonly navigation = inject(NavController);
  private readonly loginModal = inject(LoginModal);
  private readonly unsent = inject(UnsentItems);
  private readonly errors = inject(ErrorHandler);

  private options: LoginOptions = {};
  /** There from the first moment of `login`, so that a second tap finds it. */
  private modal?: Promise<HTMLIonModalElement | undefined>;
  private finished?: Promise<void>;

  /** Opens the login modal, and resolves once it shows. The callbacks run when it has closed. */
  async login(options: LoginOptions = {}): Promise<void> {
    if (this.modal) return;
    this.options = { modalMode: true, ...options };
    this.modal = this.loginModal.create().then(
      (modal) => this.present(modal),
      (error: unknown) => this.finish().then(() => Promise.reject(error)),
    );
    await this.modal;
  }

  loginApple(options?: LoginOptions): Promise<User> {
    return this.loginSocial('apple', options);
  }

  loginFacebook(options?: LoginOptions): Promise<User> {
    return this.loginSocial('facebook', options);
  }

  loginGoogle(options?: LoginOptions): Promise<User> {
    return this.loginSocial('google', options);
  }

  async loginSocial(provider: IdentityProviderName, options: LoginOptions = {}): Promise<User> {
    this.options = { ...this.options, ...options };
    const attempt = () => this.signInWith(provider, options);
    // There a window may open only in direct answer to a tap, and the spinner would come between.
    const mustBeDirect = this.platform.isPwa() && this.platform.isSafari();
    try {
      return await (mustBeDirect ? attempt() : this.prompts.doInSpinner(attempt));
    } finally {
      // With the modal open the user may try again: the outcome is told when it closes.
      if (!this.modal) {
        const { successCallback, incompleteCallback, cancelledCallback, ...rest } = this.options;
        this.conclude(rest);
      }
    }
  }

  handleCallbacks(): void {
    this.runCallback(this.options);
  }

  getLoginOptions(): LoginOptions {
    return this.options;
  }

  /** Resolves once the modal outlet is empty again, so that the caller is free to navigate. */
  async dismiss(): Promise<boolean> {
    const modal = await this.modal?.catch(() => undefined);
    const wasOpen = (await modal?.dismiss()) ?? false;
    if (wasOpen) await this.finished;
    return wasOpen;
  }

  async logout(): Promise<void> {
    const user = this.auth.getUser();
    void this.tracking.track('logout', { category, label: user?.role, value: user?.logins });
    if (this.modal) await this.dismiss();
    await this.auth.logout();
  }

  /** Fails with `ActionCancelledError` when the user stays signed in. */
  async logoutPrompt(): Promise<void> {
    await this.confirmLogout({ always: true });
    try {
      await this.logout();
    } finally {
      await this.navigation.navigateRoot('/');
    }
  }

  /**
   * Syncs once, and asks if a sign-out would still lose changes, or `always`.
   * Fails with `ActionCancelledError` when the user stays signed in.
   */
  async confirmLogout({ always = false } = {}): Promise<void> {
    await this.prompts.doInSpinner(() => this.unsent.trySending());
    const count = await this.unsent.count();
    if (!count && !always) return;
    const items =
      count === 1
        ? '1 deck, binder or tournament has'
        : `${count} decks, binders or tournaments have`;
    await this.prompts.verifyProceed({
      header: 'Log Out',
      message: count
        ? `Are you sure? ${items} changes that are not saved to your account. They will be lost.`
        : 'Are you sure? You will no longer be able to access member-only features.',
    });
  }

  private async present(modal?: HTMLIonModalElement): Promise<HTMLIonModalElement | undefined> {
    this.finished = modal?.onDidDismiss().then(() => this.finish());
    await (modal ? modal.present() : this.finish());
    return modal;
  }

  private async finish(): Promise<void> {
    await this.loginModal.clear().catch((error: unknown) => this.errors.handleError(error));
    this.modal = undefined;
    this.conclude({ mode: 'login' });
  }

  /** The options change first, since a callback may begin the next sign-in. */
  private conclude(next: LoginOptions): void {
    const ended = this.options;
    this.options = next;
    this.runCallback(ended);
  }

  private runCallback(options: LoginOptions): void {
    const { successCallback, incompleteCallback, cancelledCallback } = options;
    const user = this.auth.getUser();
    const run = async () => {
      if (!user?.isAuthenticated()) return cancelledCallback?.();
      if (incompleteCallback && !user.isAccountComplete()) return incompleteCallback(user);
      return successCallback?.(user);
    };
    run().catch((error: unknown) => this.errors.handleError(error));
  }

  private async signInWith(provider: IdentityProviderName, options: LoginOptions): Promise<User> {
    const user = await this.auth.getProvider(provider).login(options);
    const page = options.page || 'unknown';
    void this.tracking.track('login-social', { category, page, label: provider });
    // The sign-in stands, whether or not the account could be saved.
    this.users.saveUser(user).catch(() => undefined);
    return user;
  }
}
