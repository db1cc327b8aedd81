import { ErrorHandler, inject, Injectable } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthError, AuthService, LegacyUserService, refusalStatusOf, type User } from '#core';
import { LoginController } from '#shell/services';
import { CLIPBOARD_PLUGIN } from '#platform';
import { ActionCancelledError, ignoreCancel, PromptsService } from '#ui';
import { resetSentMessage } from '../forms';
import type { SocialProvider } from '../login/social-providers';
import { AccountForms } from './account-forms';
import { type AccountChange, AccountWriter } from './account-writer';

const NOT_SAVED = 'Failed to save changes';
const ASK_SUPPORT = "(Please press 'Feedback' in the app menu to contact support.)";

/** Everything that the account page's buttons do, and what they tell the user. */
@Injectable()
export class AccountActions {
  private readonly auth = inject(AuthService);
  private readonly local = this.auth.getProvider('local');
  private readonly forms = inject(AccountForms);
  private readonly writer = inject(AccountWriter);
  private readonly users = inject(LegacyUserService);
  private readonly prompts = inject(PromptsService);
  private readonly login = inject(LoginController);
  private readonly navigation = inject(NavController);
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);
  private readonly errors = inject(ErrorHandler);

  async copyUserId(): Promise<void> {
    await this.clipboard.write({ string: this.auth.getUserId() });
    await this.prompts.notifyMessage({ message: 'User ID copied to clipboard.' });
  }

  updateProfile(): Promise<void> {
    return this.saveName(this.forms.profileForm);
  }

  updateFullName(): Promise<void> {
    return this.saveName(this.forms.fullNameForm);
  }

  async updateEmail(): Promise<void> {
    const form = this.forms.emailForm;
    const local = form.getRawValue();
    const isVerified = this.auth.getUser()?.isEmailVerified();
    if (isVerified && !(await this.confirmsPassword('Invalid password'))) return;
    const refusal = `${NOT_SAVED}. Is this email address already associated with another account on Quivane? (Try to log in and reset your password.)`;
    await this.save(form, { local }, 'Email address changed', refusal);
  }

  async updatePassword(): Promise<void> {
    const form = this.forms.passwordForm;
    if (form.invalid) return this.toast('Passwords do not match');
    const { password } = form.getRawValue();
    if (!(await this.confirmsPassword('Incorrect password'))) return;
    await this.save(form, { local: { password } }, 'Password changed');
  }

  async resetPassword(): Promise<void> {
    const question = this.prompts.verifyProceed({ message: 'Really reset your password?' });
    if (!(await question.then(() => true, ignoreCancel))) return;
    const email = (await this.currentUser())?.local.email ?? '';
    await this.local.sendPasswordResetEmail(email).then(
      () => this.toast(resetSentMessage(`'${email}'`)),
      () =>
        this.forms.errorMessages.set(['Could not send password reset. Please try again later.']),
    );
  }

  async connectLocal(): Promise<void> {
    const form = this.forms.linkCredentialsForm;
    const { email, password } = form.getRawValue();
    try {
      await this.local.connect(email, password);
    } catch (error) {
      if (!isAboutInput(error)) return this.toast(NOT_SAVED);
      return this.toast(
        `Failed to save email & password. Do you already have a Quivane account with that email address? ${ASK_SUPPORT}`,
      );
    }
    this.forms.reset(form);
    await this.toast('Email & password saved');
  }

  async checkVerification(): Promise<void> {
    const user = await this.auth.refresh({ await: true });
    if (!user) return this.toast('Failed to check verification. Please try again.');
    await this.toast(
      user.isEmailVerified()
        ? 'Email verification complete.'
        : 'Email not verified. Please check your email and try again.',
    );
  }

  async sendVerification(): Promise<void> {
    const user = await this.currentUser();
    if (!user) return;
    const sent = `Verification email sent to '${user.local.email}'. Please check your inbox and spam folder.`;
    await this.local.sendVerification(user).then(
      () => this.toast(sent),
      () => this.toast('Failed to send verification email'),
    );
  }

  async connect({ id, name }: SocialProvider): Promise<void> {
    try {
      const user = await this.auth.getProvider(id).connect();
      // Nothing is linked yet when the browser goes on to the provider by a redirect.
      if (!user) return;
      this.users.saveUser(user).catch((error: unknown) => this.errors.handleError(error));
      await this.toast(`${name} account connected`);
    } catch (error) {
      const isTaken = error instanceof AuthError;
      if (!isTaken) this.errors.handleError(error);
      const hint = isTaken ? 'Is it already associated with another Quivane user? ' : '';
      await this.toast(`Failed to connect ${name} account. ${hint}${ASK_SUPPORT}`);
    }
  }

  /** A link that went on as a redirect reports its failure when the application has loaded again. */
  async checkFirebaseLinkAccountResult(): Promise<void> {
    try {
      await this.auth.getProvider('firebase').getRedirectResult();
    } catch (error) {
      this.errors.handleError(error);
      const { code, message } = (error ?? {}) as { code?: string; message?: string };
      if (code === 'auth/credential-already-in-use') {
        await this.toast(
          'Failed to link. The specified account is already associated with another user. (You may have two accounts.)',
        );
      } else if (message && code !== 'auth/operation-not-supported-in-this-environment') {
        await this.toast(message);
      }
    }
  }

  logout(): Promise<void> {
    return this.login.logoutPrompt().catch(ignoreCancel);
  }

  /** For a build without anybody who could be asked to do it. */
  async deleteAccount(): Promise<void> {
    const user = this.auth.getUser();
    if (!user || !(await this.confirmsOwner(user))) return;
    const question = this.prompts.verifyProceed({
      message:
        'Your account will be deleted for good, with your decks, your collection, and all that you have shared.',
      proceedLabel: 'Delete account',
    });
    if (!(await question.then(() => true, ignoreCancel))) return;
    try {
      await this.prompts.doInSpinner(() => this.users.deleteUser(user));
    } catch {
      return this.toast('Failed to delete your account. Please try again later.');
    }
    await this.navigation.navigateRoot('/');
    await this.toast('Your account has been deleted.');
  }

  /** The rest of the profile comes from the record, which may be newer than a form being edited. */
  private saveName(form: AccountForms['profileForm' | 'fullNameForm']): Promise<void> {
    return this.save(form, { profile: { name: form.controls.name.value } }, 'Changes saved');
  }

  /** The address may have been changed on another device since this page was opened. */
  private async currentUser(): Promise<User | null> {
    return (await this.auth.renew()) ?? this.auth.getUser();
  }

  private async save(
    form: AbstractControl,
    change: AccountChange,
    success: string,
    refusal = NOT_SAVED,
  ): Promise<void> {
    try {
      await this.writer.save(change);
    } catch (error) {
      return this.toast(isAboutInput(error) ? refusal : NOT_SAVED);
    }
    this.forms.reset(form);
    await this.toast(success);
  }

  private async confirmsOwner(user: User): Promise<boolean> {
    const { email } = user.local;
    if (user.isPasswordConfigured())
      return this.confirmsPassword('Incorrect password', { silentCancel: true });
    if (!email) return true;
    const options = {
      header: 'Please confirm your email address.',
      input: { type: 'email' as const, placeholder: 'Email address' },
    };
    const isOwn = await this.prompts.verifyValue(email, options).catch(ignoreCancel);
    if (isOwn === false) await this.toast('Incorrect email address');
    return !!isOwn;
  }

  private async confirmsPassword(refusal: string, { silentCancel = false } = {}): Promise<boolean> {
    try {
      await this.prompts.verifyPassword();
      return true;
    } catch (error) {
      if (silentCancel && error instanceof ActionCancelledError) return false;
      // A back end that did not answer has said nothing about the password.
      const isRefused = error instanceof ActionCancelledError || !!refusalStatusOf(error);
      await this.toast(isRefused ? refusal : NOT_SAVED);
      return false;
    }
  }

  private async toast(message: string): Promise<void> {
    await this.prompts.notifyMessage({
      message,
      position: 'bottom',
      keyboardClose: true,
      buttons: [
        { icon: 'close-outline', role: 'cancel', htmlAttributes: { 'aria-label': 'Close' } },
      ],
    });
  }
}

/** Whether the back end has refused what was typed, rather than a sign-in that has ended. */
function isAboutInput(error: unknown): boolean {
  return ![undefined, 401, 403].includes(refusalStatusOf(error));
}
