import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  actionSheetController,
  alertController,
  modalController,
  popoverController,
} from '@ionic/core/components';
import { fromEvent, merge } from 'rxjs';

export interface CloseModalsOptions {
  /** Closes only the one on top. */
  incremental?: boolean;
  /** An overlay to leave open. */
  except?: Element | null;
}

// Ionic's plain controllers: those for Angular would each load their component.
const CONTROLLERS = [actionSheetController, alertController, popoverController, modalController];

const COVERING = 'ion-action-sheet, ion-alert, ion-loading, ion-modal, ion-popover';
const DISMISSALS = ['ActionSheet', 'Alert', 'Loading', 'Modal', 'Popover'].map(
  (kind) => `ion${kind}DidDismiss`,
);

/** Knows and closes what lies over the page: action sheets, alerts, popovers and modals. */
@Service()
export class OverlaysService {
  constructor() {
    merge(...DISMISSALS.map((name) => fromEvent(document, name)))
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => this.uncoverPageAfter(target));
  }

  async isOverlayActive(): Promise<boolean> {
    return (await this.topOfEachKind()).length > 0;
  }

  /** Does not wait for the overlays to go. Answers whether an incremental call found one. */
  async closeModals({ incremental, except }: CloseModalsOptions = {}): Promise<boolean> {
    const overlays = (await this.topOfEachKind()).filter((overlay) => overlay !== except);
    for (const overlay of overlays) {
      void overlay.dismiss();
      if (incremental) return true;
    }
    return false;
  }

  /**
   * Ionic gives the page back to screen readers when its last overlay begins to leave. Of two
   * that leave together, such as a modal and its spinner, neither takes itself for the last.
   */
  private uncoverPageAfter(dismissed: EventTarget | null): void {
    const isCovered = [...document.querySelectorAll(COVERING)].some(
      (overlay) => overlay !== dismissed && !overlay.classList.contains('overlay-hidden'),
    );
    if (isCovered) return;
    document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
    document.body.classList.remove('backdrop-no-scroll');
  }

  private async topOfEachKind() {
    const overlays = await Promise.all(CONTROLLERS.map((controller) => controller.getTop()));
    return overlays.filter((overlay) => overlay !== undefined);
  }
}
