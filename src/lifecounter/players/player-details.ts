/*
 * Creates the details modal for a player and waits until it has closed. The player and the seat
 * travel to the page through a small injector made for this one opening, with the service's own
 * injector as its parent. A flag spans the whole life of the modal, so a second call in that time
 * returns early.
 */
import { inject, Injector, Service } from '@angular/core';
import { ModalFactory } from '#platform';
import { ModalSwipeOptions } from '#shell/frame';
import { DomEvents } from '#util';
import { LifeCounterService } from '../game/life-counter-service';
import type { LifeCounterPlayer } from '../game/records';
import { LifeCounterDetailsPage, PLAYER_DETAILS_OPTIONS } from './life-counter-details-page';

/** Opens a player's details, one modal at a time: a long press may also raise a context menu. */
@Service()
export class PlayerDetails {
  private readonly service = inject(LifeCounterService);
  private readonly modals = inject(ModalFactory);
  private readonly injector = inject(Injector);
  private displayModal = false;

  async detailsModal(player: LifeCounterPlayer, event?: Event, activeCmd = -1): Promise<void> {
    // Comes before the check of the flag, so that a second event is stopped as well even though it
    // opens nothing.
    DomEvents.stopPropagation(event);
    this.service.track('details-show');
    if (this.displayModal) return;
    this.displayModal = true;
    try {
      const providers = [{ provide: PLAYER_DETAILS_OPTIONS, useValue: { player, activeCmd } }];
      const modal = await this.modals.create({
        ...ModalSwipeOptions.swipeToCloseOpts(),
        component: LifeCounterDetailsPage,
        injector: Injector.create({ providers, parent: this.injector }),
        cssClass: 'modal-fullscreen',
        htmlAttributes: { 'aria-label': 'Player details' },
      });
      // Listening for the dismissal starts together with presenting, so a very early close is not
      // missed. The wait ends once both are done, which keeps the flag set while the modal is
      // open.
      await Promise.all([modal.onDidDismiss(), modal.present()]);
    } finally {
      // Runs after a failure to create or present the modal too; otherwise no details could be
      // opened again.
      this.displayModal = false;
    }
  }
}
