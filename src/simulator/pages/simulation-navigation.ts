import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { NamedOutletService } from '#navigation';
import { SimulationInvitesService, type Simulation } from '#simulator/core';
import { ignoreCancel } from '#ui';

export const OVERVIEW_URL = '/simulate';
export const JOIN_REFUSED = 'Your account does not have access to join simulations.';

/** A hosted table goes by its invite code, a local one by its id. */
export function getSimulationRouterLink({ id, code }: Simulation): string[] {
  return ['/', 'simulate', code || id];
}

/** The ways from the overview and the join page to a table. */
@Service()
export class SimulationNavigation {
  private readonly navigation = inject(NavController);
  private readonly outlets = inject(NamedOutletService);
  private readonly invites = inject(SimulationInvitesService);

  openSimulation(simulation: Simulation): Promise<void> {
    return this.openTable(getSimulationRouterLink(simulation));
  }

  openDeck(id: string): Promise<void> {
    return this.openTable(['/', 'simulate', 'deck', id]);
  }

  async openJoinPage(code: string): Promise<void> {
    await this.outlets.navigate(['simulate', 'join', code]);
  }

  /** Gives nothing when the prompt is cancelled or left blank. */
  async askForCode(code?: string): Promise<string | undefined> {
    const entered = await this.invites
      .promptInviteCode({ code })
      .catch((error: unknown) => (error ? ignoreCancel(error) : undefined));
    return entered?.trim() || undefined;
  }

  private async openTable(commands: string[]): Promise<void> {
    if (this.outlets.isActive()) await this.outlets.close();
    await this.navigation.navigateForward(commands, { queryParams: { backURL: OVERVIEW_URL } });
  }
}
