import type { ActionSheetButton } from '@ionic/core/components';
import { Timer } from '#util';

const MENU_CLOSE_MS = 250;

export class ActionSheetHelper {
  /** Lets each handler wait until the sheet is on its way out, so what it opens opens cleanly. */
  static decorateActionsAwaitMenuClose(buttons: ActionSheetButton[]): void {
    buttons.forEach((button, index) => {
      const { handler } = button;
      if (!handler) return;
      buttons[index] = { ...button, handler: () => void Timer.fn(handler, MENU_CLOSE_MS) };
    });
  }
}
