import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { LocalAuthProvider } from '#core';
import { LoginController, ShareService } from '#shell/services';
import { PromptsService } from '#ui';
import { AdminForms } from '../admin-forms';
import { AdminToolsService } from '../admin-tools-service';

const PASSWORD_CHECK = { message: 'Confirm your password to continue.' };

/** What an administrator can do with the account that the debug form names. */
@Injectable()
export class UserActions {
  private readonly tools = inject(AdminToolsService);
  private readonly forms = inject(AdminForms);
  private readonly prompts = inject(PromptsService);
  private readonly provider = inject(LocalAuthProvider);
  private readonly login = inject(LoginController);
  private readonly navigation = inject(NavController);
  private readonly sharing = inject(ShareService);

  async impersonateUser(): Promise<void> {
    const errorMessage = 'Failed to debug user. Please check server logs before retry:';
    await this.tools.perform(
      async () => {
        const id = this.namedUser();
        await this.prompts.verifyPassword(PASSWORD_CHECK);
        // The administrator is signed out on the way, which would wipe their unsent changes.
        await this.login.confirmLogout();
        await this.provider.impersonate(id);
        this.forms.resetForms();
        await this.navigation.navigateRoot('/');
      },
      { errorMessage },
    );
  }

  async setUserPassword(): Promise<void> {
    const errorMessage = 'Failed to set user password. Please check server logs before retry:';
    await this.tools.perform(
      async () => {
        const id = this.namedUser();
        await this.prompts.verifyPassword(PASSWORD_CHECK);
        // For a blank password the server makes one up.
        const entered = await this.prompts.promptValue({
          message: 'Enter new password.',
          allowBlank: true,
          input: { type: 'password', attributes: { autocomplete: 'new-password' } },
        });
        const reply = await this.provider.setPassword(id, entered);
        if (reply) void this.offerCopy(reply.password);
      },
      { errorMessage },
    );
  }

  private namedUser(): string {
    return this.forms.debug().value['debug-user-uuid'].trim().toLowerCase();
  }

  private async offerCopy(password: string): Promise<void> {
    const copy = () =>
      this.sharing
        .shareClipboard({ string: password })
        .catch(() => this.tools.toast('Failed to copy to clipboard.', { color: 'warning' }));
    await this.prompts
      .notifyMessageAlert({
        header: 'User password changed',
        message: 'Copy it to clipboard?',
        buttons: [{ text: 'Copy', handler: () => void copy() }],
      })
      .catch(PromptsService.consumeCancel());
  }
}
