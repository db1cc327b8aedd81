/*
 * Carries out three changes to a user's Discord link: saving, removing and refreshing it. Each
 * public method describes its question, event, request and error text, and hands them to one
 * shared routine that asks, records, sends and reports. That routine answers with true or false
 * instead of throwing when a request fails. Linking and unlinking refresh the signed-in user after
 * a success.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { AuthService, TrackingService, UsersClient } from '#core';
import { html, ignoreCancel, type PromptOptions, PromptsService } from '#ui';
import type { DiscordCallback } from './discord-callback';

interface LinkAction {
  question: PromptOptions;
  /** The analytics event. */
  event: string;
  /**
   * A function, so that the request is made after the user has agreed, with the id of whoever is
   * signed in.
   */
  request: (userId: string) => Observable<string>;
  /** The header of the alert when the request fails. */
  failure: string;
}

/** Links the user's Discord account, unlinks it and refreshes its roles, each after a question. */
@Service()
export class DiscordLinkService {
  private readonly auth = inject(AuthService);
  private readonly prompts = inject(PromptsService);
  private readonly tracking = inject(TrackingService);
  private readonly users = inject(UsersClient);

  /** Asks first, since any web page can send a user to the callback with a stranger's account. */
  async saveDiscordDetails({ verify, details }: DiscordCallback): Promise<void> {
    const { user_id, user_nickname } = details;
    const nickname = user_nickname && html`Nickname: <b>${user_nickname}</b><br />`;
    const isLinked = await this.perform({
      question: {
        header: 'Link this Discord account?',
        message: html`${nickname}Discord ID: <b>${user_id}</b>`,
      },
      event: 'discord-profile-updated',
      request: (userId) => this.users.saveDiscordDetails(userId, details, verify),
      failure: 'Failed to link Discord account',
    });
    // Skipped after a refusal or a failure, when the account hasn't changed.
    if (isLinked) await this.auth.refresh();
  }

  async unlinkDiscord(): Promise<void> {
    const isUnlinked = await this.perform({
      question: {
        header: 'Unlink your Discord Account?',
        message:
          "You can re-link your account at any time by typing '!verify' in the #bot channel.",
      },
      event: 'discord-profile-disconnected',
      request: (userId) => this.users.unlinkDiscordDetails(userId),
      failure: 'Failed to unlink Discord account',
    });
    if (isUnlinked) await this.auth.refresh();
  }

  /**
   * Ignores the outcome: unlike the other two, it doesn't refresh the user afterwards.
   */
  async verifyDiscord(): Promise<void> {
    await this.perform({
      question: {
        header: 'Refresh Discord Roles?',
        message: "You can also do this by typing '!verify' in the #bot channel.",
      },
      event: 'discord-profile-reverify',
      request: (userId) => this.users.triggerDiscordVerification(userId),
      failure: 'Failed to refresh Discord roles',
    });
  }

  /** Whether the user agreed and the back end took the request. */
  private async perform({ question, event, request, failure }: LinkAction): Promise<boolean> {
    const userId = this.auth.getUserId();
    // Without a signed-in user it ends before the question, and without a message.
    if (!userId) return false;
    // Agreeing resolves the prompt and gives true. A rejection goes to ignoreCancel, whose result
    // the next line tests.
    const agreed = await this.prompts.verifyProceed(question).then(() => true, ignoreCancel);
    if (!agreed) return false;
    // Recorded before the request and not awaited, so the event counts attempts, including those
    // that fail.
    void this.tracking.track(event, { category: 'manage-preferences', label: 'discord' });
    try {
      // Subscribing sends the request. A stream that completes without a value rejects here as
      // well and counts as a failure.
      await firstValueFrom(request(userId));
      return true;
    } catch {
      const message =
        'Please try again, or contact a moderator on Discord if the problem persists.';
      // The alert's own rejection goes to ignoreCancel, so that dismissing it still leads to the
      // false below.
      await this.prompts.notifyMessageAlert({ header: failure, message }).catch(ignoreCancel);
      return false;
    }
  }
}
