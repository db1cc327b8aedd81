import { inject, Injectable } from '@angular/core';
import { WebPushProvider } from '#notifications';
import { PromptsService } from '#ui';
import { AdminForms } from '../admin-forms';
import { AdminToolsService } from '../admin-tools-service';
import { AdminClient } from '../clients/admin-client';
import { getPayload, splitUserIdEmails } from '../notice-rules';

const FAILURE = { errorMessage: 'Failed to send broadcast message:' };

/** Sends the drafted notice, always after a dry run that tells how many users it would reach. */
@Injectable()
export class NoticeActions {
  private readonly tools = inject(AdminToolsService);
  private readonly forms = inject(AdminForms);
  private readonly prompts = inject(PromptsService);
  private readonly client = inject(AdminClient);
  private readonly push = inject(WebPushProvider);

  sendNotifications(): Promise<void> {
    return this.listedUsers().length ? this.notifySpecificUsers() : this.notifyAllUsers();
  }

  async notifyAllUsers(): Promise<void> {
    await this.tools.perform(async () => {
      const { content, options } = this.draft();
      const count = await this.client.notifyAll(...content, { ...options, pretend: true });
      await this.prompts.verifyPassword({
        header: 'Password required',
        message: `Send this broadcast to ALL (${String(count)}) users?`,
      });
      await this.client.notifyAll(...content, options);
      this.tools.toast('Broadcast message sent to ALL users.');
    }, FAILURE);
  }

  async notifySpecificUsers(): Promise<void> {
    await this.tools.perform(async () => {
      const { content, options } = this.draft(this.forms.canSend());
      const users = this.listedUsers();
      const dryRun = { ...options, pretend: true };
      const count = await this.client.notifyIndividual(users, ...content, dryRun);
      const audience = count === 1 ? '1 user' : `${String(count)} users`;
      await this.prompts.verifyProceed({ message: `Send this message to ${audience}?` });
      await this.client.notifyIndividual(users, ...content, options);
      this.tools.toast(`Message sent to ${audience}.`);
    }, FAILURE);
  }

  async showLocalNotification(): Promise<void> {
    const notice = this.forms.notify().value;
    await this.tools.perform(() =>
      this.push.showLocalNotification(notice.title, {
        body: notice.message,
        icon: '/icons/icon-512.png',
        data: getPayload(notice),
      }),
    );
  }

  async showLocalNotificationExample(): Promise<void> {
    await this.tools.perform(async () => {
      await this.push.clearAppBadge();
      await this.push.setAppBadge(2);
      await this.push.showLocalNotification('Test notification', { icon: '/icons/icon-192.png' });
    });
  }

  private listedUsers(): string[] {
    return splitUserIdEmails(this.forms.users().value.users);
  }

  /** Read once, so that what is sent is what was counted and confirmed. */
  private draft(isValid = this.forms.notify().valid) {
    if (!isValid) throw new Error('Form not valid.');
    const notice = this.forms.notify().value;
    return {
      content: [notice.title, notice.message, notice.image] as const,
      options: { payload: getPayload(notice), nomail: !notice.mail, type: notice.type },
    };
  }
}
