/*
 * Chooses by the message's data what the user gets to see. Without a target there can only be an
 * alert; with one, goTo() leads there, as a rule after a question. The target's form then decides
 * between the router and the system browser.
 */
import { inject, Service } from '@angular/core';
import { type NavigationExtras, Router } from '@angular/router';
import { inAppUrl } from '#core';
import { BrowserService, SYSTEM_BROWSER } from '#shell/services';
import { ignoreCancel, PromptsService } from '#ui';
import { Booleans } from '#util';
import { cleanJSON } from './clean-json';
import type { PushData, PushMessage } from './push-message';

/** Prompts take more than plain text, and a message's fields may hold anything. */
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/** Turns a push message into a question, an alert or a navigation. */
@Service()
export class PushMessageHandler {
  private readonly prompts = inject(PromptsService);
  private readonly router = inject(Router);
  private readonly browser = inject(BrowserService);

  async handle(push: PushMessage | null | undefined): Promise<void> {
    if (!push) throw new Error('Notification message was empty.');
    const [header, message, data] = [textOf(push.title), textOf(push.body), push.data];
    if (!data?.target) {
      // A title alone isn't shown: without a target, an alert needs a body.
      if (!message) return;
      return this.prompts
        .notifyMessageAlert({ header: header || 'Alert', message, proceedLabel: 'Ok' })
        .catch(ignoreCancel);
    }
    // A message without any text leaves nothing to ask, so it is followed as if forced.
    if (Booleans.isTrueProperty(data.target_force) || !(header || message)) return this.goTo(data);
    return this.prompts
      .verifyProceed({
        header,
        message,
        cancelLabel: textOf(data.cancelButton) || 'Ignore',
        proceedLabel: textOf(data.proceedButton) || "Let's go!",
      })
      .then(() => this.goTo(data), ignoreCancel);
  }

  private async goTo(data: PushData): Promise<void> {
    const commands = cleanJSON(data.target);
    // The data doubles as the navigation extras, so a queryParams or fragment beside the target
    // takes effect.
    const [url, extras] = [textOf(data.target), data as NavigationExtras];
    if (Array.isArray(commands)) await this.router.navigate(commands, extras);
    else if (url.startsWith('http')) await this.browser.open({ url, windowName: SYSTEM_BROWSER });
    else if (inAppUrl(url)) await this.router.navigateByUrl(url, extras);
  }
}
