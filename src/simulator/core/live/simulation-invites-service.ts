import { inject, Service } from '@angular/core';
import { AppConstants, AuthService } from '#core';
import { ShareService } from '#shell/services';
import { PromptsService } from '#ui';
import type { Nil } from '#util';
import type { Simulation, SimulationParticipant } from '../records';
import { isHostedBy } from '../rules';
import { SimulationService } from '../store';
import { errorCodeOf, NOT_FOUND } from './realtime-service';
import { SharedSimulationService } from './shared-simulation-service';

const LINK_COPIED = 'Invite link copied to clipboard.';

function getInviteLink(code: string): string {
  return `${AppConstants.APP_URL}/simulate?join=${encodeURIComponent(code)}`;
}

/**
 * Inviting to a table and leaving it. Where the clipboard is refused, the code or link is shown
 * instead. A refused request fails the returned promise.
 */
@Service()
export class SimulationInvitesService {
  private readonly auth = inject(AuthService);
  private readonly sharing = inject(ShareService);
  private readonly prompts = inject(PromptsService);
  private readonly shared = inject(SharedSimulationService);
  private readonly simulations = inject(SimulationService);

  readonly copyInviteCode = (code: string) =>
    this.copy('Invite code', code, 'Code copied to clipboard.');

  readonly copyInviteLink = (code: string) =>
    this.copy('Invite link', getInviteLink(code), LINK_COPIED);

  readonly shareInviteLink = async (code: string): Promise<void> => {
    const url = getInviteLink(code);
    try {
      // Only the share sheet answers with a result.
      if (await this.sharing.share({ text: `Join my Quivane Simulation: ${code}`, url })) return;
    } catch {
      return this.show('Invite link', url);
    }
    await this.prompts.notifyMessage({ message: LINK_COPIED });
  };

  /** Fails when the prompt is cancelled or left empty. */
  readonly promptInviteCode = ({ code }: { code?: string | Nil } = {}): Promise<string> =>
    this.prompts.promptValue({
      header: 'Enter invite code',
      message: 'This should be the four-digit code from your invitation.',
      input: { value: code ?? '', attributes: { inputmode: 'numeric' } },
    });

  /** A host can't leave, only delete. */
  readonly leaveSimulation = async (simulation: Simulation): Promise<void> => {
    const userId = this.auth.getUserId();
    if (!userId || isHostedBy(userId, simulation)) return;
    await this.shared.removeParticipant(simulation.id, userId).catch(ignoreNotFound);
    this.simulations.removeSimulationLocal(simulation.id);
  };

  readonly removeParticipant = async (
    simulation: Simulation,
    participant: SimulationParticipant | Nil,
  ): Promise<void> => {
    if (!participant || !isHostedBy(this.auth.getUserId(), simulation)) return;
    if (!isHostedBy(participant.id, simulation))
      await this.shared.removeParticipant(simulation.id, participant.id);
  };

  /** Drops the table from this device, and as its host ends it for everybody. */
  readonly removeSimulation = async (simulation: Simulation): Promise<void> => {
    this.simulations.removeSimulationLocal(simulation.id);
    if (!isHostedBy(this.auth.getUserId(), simulation)) return;
    await this.shared.deleteSharedSimulation(simulation.id).catch(ignoreNotFound);
  };

  private async copy(name: string, text: string, message: string): Promise<void> {
    try {
      await this.sharing.shareClipboard({ string: text });
    } catch {
      return this.show(name, text);
    }
    await this.prompts.notifyMessage({ message });
  }

  /** In a field, because an alert's text can't be selected. */
  private show(header: string, value: string): Promise<void> {
    return this.prompts.notifyMessageAlert({
      header,
      message: 'The clipboard could not be written. Copy it from here.',
      inputs: [{ value, attributes: { readonly: true, 'aria-label': header } }],
    });
  }
}

function ignoreNotFound(error: unknown): void {
  if (errorCodeOf(error) !== NOT_FOUND) throw error;
}
