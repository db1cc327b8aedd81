import { ErrorHandler, inject } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { ModalDetailOutletComponent, NamedOutletService } from '#navigation';
import { ModalFactory } from '#platform';
import { Threads } from '#util';
import { ModalSwipeOptions } from '../modal-swipe-options';

export interface DetailSheetHost {
  /** The portal slot whose content the modal shows. */
  readonly slot: string;
  wantsSheet(): boolean;
  coversMenu(): boolean;
}

/**
 * The modal in which one frame shows the detail page. A single loop takes one modal at a time from
 * its creation to its clean-up, and asks again what is wanted at every turn, so there are never
 * two, however fast the window or the URL changes.
 */
export class DetailSheet {
  private readonly modals = inject(ModalFactory);
  private readonly outlets = inject(NamedOutletService);
  private readonly errors = inject(ErrorHandler);

  modal: HTMLIonModalElement | null = null;
  phase: 'closed' | 'opening' | 'open' | 'closing' = 'closed';
  readonly visible$ = new BehaviorSubject(false);

  private isRunning = false;
  /** We asked the modal to go, so its going is not the user's wish to close the detail. */
  private isWithdrawn = false;
  private cleanUp = Promise.resolve();

  constructor(private readonly host: DetailSheetHost) {}

  /** Opens or closes the modal, as the host wants it now. */
  update(): void {
    if (!this.host.wantsSheet()) this.withdraw();
    else if (!this.isRunning) this.run().catch((error: unknown) => this.errors.handleError(error));
  }

  /** Takes the modal away and leaves the detail route open. */
  withdraw(): void {
    if (!this.modal || this.isWithdrawn || this.phase === 'closing') return;
    this.isWithdrawn = true;
    // Ionic lets a presentation finish first.
    void this.modal.dismiss();
  }

  /** Resolves when no dismissal is under way any more. */
  dismissed(): Promise<void> {
    return this.phase === 'closing' ? this.cleanUp : Promise.resolve();
  }

  private async run(): Promise<void> {
    this.isRunning = true;
    try {
      while (this.host.wantsSheet()) await this.showOnce();
    } finally {
      this.isRunning = false;
      this.phase = 'closed';
    }
  }

  private async showOnce(): Promise<void> {
    this.phase = 'opening';
    const modal = await this.modals.create({
      ...ModalSwipeOptions.swipeToCloseOpts(),
      component: ModalDetailOutletComponent,
      componentProps: { id: this.host.slot, closeMenu: this.host.coversMenu() },
      cssClass: ['modal-scaled', 'modal-square'],
      htmlAttributes: { 'aria-label': 'Details' },
      // The page may arrive from the side panel with the caret in one of its fields.
      keyboardClose: false,
    });
    if (!this.host.wantsSheet()) {
      modal.remove();
      return;
    }

    this.modal = modal;
    this.isWithdrawn = false;
    const closing = modal.onWillDismiss().then(() => this.onWillDismiss());
    this.cleanUp = modal.onDidDismiss().then(() => this.forget(modal));
    this.outlets.setModalElement('detail', modal);

    await modal.present();
    if (this.phase === 'opening') {
      this.phase = 'open';
      this.visible$.next(true);
    }
    await Promise.all([closing, this.cleanUp]);
  }

  private async onWillDismiss(): Promise<void> {
    this.phase = 'closing';
    if (this.visible$.value) this.visible$.next(false);
    if (!this.isWithdrawn && this.host.wantsSheet()) await this.outlets.close();
  }

  private async forget(modal: HTMLIonModalElement): Promise<void> {
    await Threads.yield();
    this.modal = null;
    this.phase = 'closed';
    // The next page may have registered a modal of its own by now.
    if (this.outlets.getModalElement() === modal) this.outlets.setModalElement('detail', null);
  }
}
