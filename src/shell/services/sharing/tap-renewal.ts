import { inject, Service } from '@angular/core';
import { PlatformService } from '#core';
import { type PromptOptions, PromptsService } from '#ui';

/**
 * Asks for a new tap where the last one is used up. Safari opens tabs, writes the clipboard and
 * saves files only in direct answer to a tap, with no request and no animation in between. Other
 * browsers forget a tap after some seconds.
 */
@Service()
export class TapRenewal {
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);

  /** Call it after loading something. Fails with `ActionCancelledError` when the user stops. */
  async ensure(question: PromptOptions): Promise<void> {
    if (!this.isDue()) return;
    // This alert answers within the tap, and not when it has closed.
    await this.prompts.notifyMessageAlert({
      message: 'Continue?',
      cancelLabel: 'Cancel',
      proceedLabel: 'Yes',
      ...question,
    });
  }

  /** Shares or copies something, and once more after a new tap if the browser wants one. */
  async share<T>(attempt: () => Promise<T>): Promise<T> {
    try {
      return await attempt();
    } catch (error) {
      const isRefused = error instanceof DOMException && error.name === 'NotAllowedError';
      if (!isRefused || !this.isDue()) throw error;
    }
    await this.ensure({ header: 'Ready to share' });
    return attempt();
  }

  private isDue(): boolean {
    const isForgotten = !this.platform.isNative() && navigator.userActivation?.isActive === false;
    return this.platform.isSafari() || isForgotten;
  }
}
