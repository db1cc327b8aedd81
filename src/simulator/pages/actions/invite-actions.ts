import { inject, Service } from '@angular/core';
import { getInviteLink, SimulationInvitesService } from '#simulator/core';
import { PromptsService } from '#ui';

/** Hands out invitations. Where the browser refuses the clipboard, it shows them instead. */
@Service()
export class InviteActions {
  private readonly invites = inject(SimulationInvitesService);
  private readonly prompts = inject(PromptsService);

  readonly copyInviteCode = (code: string): Promise<void> =>
    this.invites.copyInviteCode(code).catch(() => this.show('Invite code', code));

  readonly copyInviteLink = (code: string): Promise<void> =>
    this.invites.copyInviteLink(code).catch(() => this.show('Invite link', getInviteLink(code)));

  readonly shareInviteLink = (code: string): Promise<void> =>
    this.invites.shareInviteLink(code).catch(() => this.show('Invite link', getInviteLink(code)));

  /** In a field, because an alert's text can't be selected. */
  private show(header: string, value: string): Promise<void> {
    return this.prompts.notifyMessageAlert({
      header,
      message: 'The clipboard could not be written. Copy it from here.',
      inputs: [{ value, attributes: { readonly: true, 'aria-label': header } }],
    });
  }
}
