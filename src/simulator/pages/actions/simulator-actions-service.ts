/*
 * Gathers functions from four injected services, so that a caller needs to inject just one class.
 * The fields copy references once, at construction, and add no logic of their own: a call runs the
 * other service's function directly.
 */
import { inject, Service } from '@angular/core';
import { SimulationInvitesService } from '#simulator/core';
import { TablePrompts } from './table-prompts';
import { XCardActions } from './x-card-actions';
import { ZoneSheets } from './zone-sheets';

/** The table's invitations, prompts and zone sheets under one name. */
@Service()
export class SimulatorActionsService {
  private readonly invites = inject(SimulationInvitesService);
  private readonly prompts = inject(TablePrompts);
  private readonly zones = inject(ZoneSheets);
  private readonly x = inject(XCardActions);

  /**
   * The injected services have to stay above these fields, because class fields are initialised
   * from top to bottom.
   */
  readonly copyInviteCode = this.invites.copyInviteCode;
  readonly copyInviteLink = this.invites.copyInviteLink;
  readonly shareInviteLink = this.invites.shareInviteLink;
  readonly promptInviteCode = this.invites.promptInviteCode;
  readonly leaveSimulation = this.invites.leaveSimulation;
  readonly removeParticipant = this.invites.removeParticipant;
  readonly removeSimulation = this.invites.removeSimulation;

  /**
   * Copied functions lose their owner. These two still work because `TablePrompts` defines them as
   * arrow functions, which keep their own `this`; as a method, `promptZone` would look for
   * `zoneChoices` on this class.
   */
  readonly promptZone = this.prompts.promptZone;
  readonly performActionWithX = this.prompts.performActionWithX;

  readonly showHandActionsMenu = this.zones.showHandActionsMenu;
  readonly showZoneActionsMenu = this.zones.showZoneActionsMenu;
  readonly showLibraryActionsMenu = this.zones.showLibraryActionsMenu;
  readonly getZoneActions = this.zones.getZoneActions;

  readonly promptLifeTotal = this.x.promptLifeTotal;
  readonly moveXCards = this.x.moveXCards;
  readonly cascadeCards = this.x.cascadeCards;
  readonly manifestX = this.x.manifestX;
  readonly setScryAmount = this.x.setScryAmount;
}
