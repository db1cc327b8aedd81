/*
 * Completes the wizard for both a new address and an existing account; the shared status decides
 * which case applies and so which form, providers, event names and messages are used. The password
 * path runs through continue and the social one through loginAny or handleLoginSocial, and both
 * end in handleLogin, which leaves for the return URL. Messages and their tone are set together by
 * show. The address comes from the wizard's state, and each new one resets the form.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { AuthService } from '#core';
import { signalOf } from '#platform';
import { EMAIL_INVALID_MESSAGE, PASSWORD_TOO_SHORT_MESSAGE } from '#shell/services';
import { DebouncedClickDirective, PromptsService, watchForm } from '#ui';
import {
  AccountFieldComponent,
  emailControl,
  FormMessagesComponent,
  isFilledAndValid,
  LOGIN_FAILED_MESSAGE,
  messageOfFailure,
  oneAttempt,
  passwordControl,
  PasswordToggleComponent,
  REGISTRATION_FAILED_MESSAGE,
  resetSentMessage,
  withoutSpaces,
} from '../forms';
import { LoginButtonsSocialComponent } from '../login';
import { loginOrRegister } from '../login/login-or-register';
import {
  injectSocialProviders,
  messagesOfSocialError,
  type SocialLoginError,
} from '../login/social-providers';
import { SignupFrameComponent } from './signup-frame-component';
import { SignupStep } from './signup-step';

/** The wizard's last step: secures a new account, or signs in to the one that the address has. */
@Component({
  selector: 'app-register-account',
  imports: [
    AccountFieldComponent,
    DebouncedClickDirective,
    FormMessagesComponent,
    IonButton,
    LoginButtonsSocialComponent,
    PasswordToggleComponent,
    SignupFrameComponent,
  ],
  templateUrl: './register-account-page.html',
  styleUrls: ['../forms/forms.css', './signup-step.css', './register-account-page.css'],
})
export class RegisterAccountPage extends SignupStep {
  private readonly auth = inject(AuthService);
  private readonly local = this.auth.getProvider('local');
  private readonly prompts = inject(PromptsService);
  private readonly providers = injectSocialProviders();
  private readonly socialButtons = viewChild(LoginButtonsSocialComponent);

  protected readonly withoutSpaces = withoutSpaces;
  protected readonly status = signalOf(this.signup.status$);
  /**
   * A status that doesn't mention an account counts as new.
   */
  protected readonly isNew = computed(() => !this.status().account);
  /**
   * An existing account without a password gets no form, since there would be nothing to log in
   * with.
   */
  protected readonly hasForm = computed(() => this.isNew() || !!this.status().password);
  protected readonly showPassword = signal(false);
  protected readonly messages = signal<string[]>([]);
  protected readonly isGoodNews = signal(false);

  /** The providers to offer: all for a new account, and the linked ones for an existing account. */
  protected readonly enabledProviders = computed(() => {
    // Names are lower-cased and searched for the provider's id: "GOOGLE.com" becomes "google.com",
    // which contains "google". No providers in the status means none linked.
    const linked = (this.status().providers ?? []).map((name) => name.toLowerCase());
    return this.providers.filter(({ id }) => this.isNew() || linked.some((l) => l.includes(id)));
  });
  /**
   * A new address whose status already has a password is offered no social login, even if
   * providers are enabled.
   */
  protected readonly hasSocial = computed(
    () => this.enabledProviders().length > 0 && !(this.isNew() && this.status().password),
  );

  readonly signupForm = new FormGroup({ email: emailControl(), password: passwordControl() });
  readonly canSignup = watchForm(this.signupForm, () =>
    isFilledAndValid(...Object.values(this.signupForm.controls)),
  );

  readonly continue = oneAttempt(async () => {
    // Comes first because it also clears the messages of the previous attempt.
    this.validateSignup();
    // Read now, since the sign-in brings the status of an account that exists.
    const event = this.localEvent();
    this.track(event);
    if (this.signupForm.invalid) return;
    // Captured before the request for the same reason, so the catch block words the failure for
    // the case that was attempted.
    const isNew = this.isNew();
    // The raw value includes a disabled email control, which the group's plain value would omit.
    const { email, password } = this.signupForm.getRawValue();
    try {
      await this.prompts.doInSpinner(() =>
        isNew
          ? loginOrRegister(this.local, { email, password })
          : this.local.login(email, password),
      );
    } catch (error) {
      // This wording is for a refusal, such as 401 on a login or 409 on a registration; a lost
      // connection, status 0, gets a message of its own.
      const refusal = isNew ? REGISTRATION_FAILED_MESSAGE : LOGIN_FAILED_MESSAGE;
      return this.show([messageOfFailure(error, refusal)]);
    }
    await this.handleLogin(event);
  });

  readonly resetPassword = oneAttempt(async () => {
    this.show([]);
    this.track('reset-password');
    const { email, password } = this.signupForm.controls;
    // Only the address matters here; an empty or invalid password doesn't stand in the way.
    if (!isFilledAndValid(email)) return;
    try {
      await this.local.sendPasswordResetEmail(email.value);
      this.show([resetSentMessage(`'${email.value}'`)], { good: true });
      password.reset();
    } catch {
      this.show(['Could not send password reset. Please try again.']);
    }
  });

  constructor() {
    super();
    this.signup.userEmail$.pipe(takeUntilDestroyed()).subscribe((address) => {
      // A signed-in user who already has a local email can't change it here.
      const disabled = !!this.auth.getUser()?.local.email;
      // Unlike setValue, reset takes the disabled state along and also clears the touched and
      // dirty marks.
      this.signupForm.controls.email.reset({ value: address ?? '', disabled });
      // A password typed for one address must not carry over to the next.
      this.signupForm.controls.password.reset();
    });
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    this.track('register-account-display');
  }

  /**
   * Both messages can appear together, email first. A disabled email control is never invalid in
   * Angular, so it yields none.
   */
  validateSignup(): void {
    const { email, password } = this.signupForm.controls;
    this.show([
      ...(email.invalid ? [EMAIL_INVALID_MESSAGE] : []),
      ...(password.invalid ? [PASSWORD_TOO_SHORT_MESSAGE] : []),
    ]);
    this.signupForm.markAllAsTouched();
  }

  isProviderEnabled(name: string): boolean {
    return this.enabledProviders().some((provider) => provider.name === name);
  }

  /** Signs in with the first provider that the account has. */
  async loginAny(): Promise<void> {
    this.track(this.isNew() ? 'create-account-social' : 'login-social');
    // The order of the injected providers decides, not the order in which the account lists them.
    const [provider] = this.enabledProviders();
    // Undefined while the buttons aren't rendered, in which case the login below can't be started.
    const buttons = this.socialButtons();
    if (!provider) throw new Error('No social login providers are enabled.');
    if (!buttons) throw new Error('Social login buttons were not found in page.');
    await buttons.login(provider);
  }

  handleLoginSocial(): Promise<void> {
    this.track('login-social-success');
    return this.handleLogin(this.localEvent());
  }

  protected handleSocialError(failure: SocialLoginError): void {
    this.show(messagesOfSocialError(failure));
  }

  private async handleLogin(event: string): Promise<void> {
    this.track(`${event}-success`);
    // Success is tracked even if the user has left meanwhile, but then nothing navigates. Without
    // a return URL the way leads to the root.
    if (!this.isLeft) await this.navigation.navigateBack(this.signup.getReturnURL() ?? '/');
  }

  private localEvent(): string {
    return this.isNew() ? 'create-account-local' : 'login-local';
  }

  /**
   * Leaving out the option sets the tone back to bad news, so an error after a sent reset mail
   * doesn't look like a success.
   */
  private show(messages: string[], { good = false } = {}): void {
    this.messages.set(messages);
    this.isGoodNews.set(good);
  }
}
