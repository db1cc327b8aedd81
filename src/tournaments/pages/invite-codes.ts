/*
 * Puts an invite code on the clipboard and confirms it with a message, which doesn't appear if the
 * writing fails.
 */
import { inject, Service } from '@angular/core';
import { CLIPBOARD_PLUGIN } from '#platform';
import { PromptsService } from '#ui';

@Service()
export class InviteCodes {
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);
  private readonly prompts = inject(PromptsService);

  async copy(code: string | undefined): Promise<void> {
    await this.clipboard.write({ string: code });
    await this.prompts.notifyMessage({ message: 'Code copied to clipboard.' });
  }
}
