import { Service } from '@angular/core';
import {
  actionSheetController,
  alertController,
  modalController,
  popoverController,
} from '@ionic/core/components';

export interface CloseModalsOptions {
  /** Closes only the one on top. */
  incremental?: boolean;
  /** An overlay to leave open. */
  except?: Element | null;
}

// The toolkit's plain controllers: those for Angular would each load their component.
const CONTROLLERS = [actionSheetController, alertController, popoverController, modalController];

/** Knows and closes what lies over the page: action sheets, alerts, popovers and modals. */
@Service()
export class OverlaysService {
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

  private async topOfEachKind() {
    const overlays = await Promise.all(CONTROLLERS.map((controller) => controller.getTop()));
    return overlays.filter((overlay) => overlay !== undefined);
  }
}
