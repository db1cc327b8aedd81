import type { AlertButton } from '@ionic/core/components';
import { isOnTopPage } from '#platform';
import { DomEvents } from '#util';

const FOCUS_DELAY_MS = 400;

export class AlertHelper {
  static async present(
    alert: HTMLIonAlertElement,
    options: { awaitDismiss?: boolean } = {},
  ): Promise<void> {
    const dismissed = options.awaitDismiss && alert.onDidDismiss();
    await alert.present();
    await dismissed;
  }

  /**
   * Focuses the alert's first field, and lets Enter press its button with the role "default" and
   * Escape its "Cancel", or the only button of a notice.
   */
  static initDefaultActions(alert: HTMLIonAlertElement): void {
    const isBusy = watchHandlers(alert);
    const focusField = () => {
      const field = alert.querySelector<HTMLElement>('input:enabled, textarea:enabled');
      if (!document.activeElement?.matches('.alert-input, .alert-button')) field?.focus();
    };
    const leave = (event: KeyboardEvent) => {
      // Ionic closes an alert on Escape only if a tap beside it closes it too.
      if (alert.backdropDismiss) return;
      const buttons = alert.querySelectorAll<HTMLElement>('.alert-button');
      const cancel = alert.querySelector<HTMLElement>('.alert-button-role-cancel');
      const button = cancel ?? (buttons.length === 1 ? buttons[0] : undefined);
      if (!button) return;
      DomEvents.stopPropagation(event);
      button.click();
    };
    const onKey = (event: KeyboardEvent) => {
      // A letter typed while the alert still opens follows the focus into the field.
      if (isLetter(event) && isOnTopPage(alert)) focusField();
      if (event.key === 'Escape' && isOnTopPage(alert)) leave(event);
      if (event.key !== 'Enter' || event.isComposing || !isOnTopPage(alert)) return;
      const button = alert.querySelector<HTMLElement>('.alert-button-role-default');
      const focused = document.activeElement;
      if (event.repeat) {
        // Still the press that opened this alert, or one that has been acted on.
        if (!focused?.matches('textarea')) event.preventDefault();
        return;
      }
      const belongsToFocus =
        alert.contains(focused) && focused?.matches('.alert-button, textarea, a');
      if (!button || (belongsToFocus && focused !== button)) return;
      DomEvents.stopPropagation(event);
      if (!isBusy()) button.click();
    };

    const timer = setTimeout(focusField, FOCUS_DELAY_MS);
    // Ionic moves the focus to the alert's frame when its animation ends, however late.
    alert.addEventListener('ionAlertDidPresent', () => {
      alert.addEventListener('focusin', keepFocusInField);
      setTimeout(() => {
        alert.removeEventListener('focusin', keepFocusInField);
        focusField();
      });
    });
    // Capturing, so that the key is used up before a search bar or a shortcut sees it.
    document.addEventListener('keydown', onKey, true);
    void alert.onWillDismiss().then(() => {
      clearTimeout(timer);
      document.removeEventListener('keydown', onKey, true);
    });
  }
}

function isLetter({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  return /^.$/u.test(key) && !ctrlKey && !metaKey;
}

/** Hands the focus back at once: text that arrives while the alert's frame has it is lost. */
function keepFocusInField({ target, relatedTarget: left }: FocusEvent): void {
  const isFrame = (target as Element).matches('.alert-wrapper');
  if (isFrame && left instanceof HTMLElement && left.matches('.alert-input')) left.focus();
}

/** Lets only one of the alert's handlers act; the answer tells whether one is acting or has acted. */
function watchHandlers(alert: HTMLIonAlertElement): () => boolean {
  let busy = false;
  const guard = (button: AlertButton): AlertButton => ({
    ...button,
    handler: async (values: unknown) => {
      if (busy) return false;
      busy = true;
      try {
        const result = await button.handler?.(values);
        // False keeps the alert open for another try.
        busy = result !== false;
        return result;
      } catch (error) {
        busy = false;
        throw error;
      }
    },
  });
  alert.buttons = alert.buttons.map((button) =>
    typeof button === 'string' || button.role === 'cancel' ? button : guard(button),
  );
  return () => busy;
}
