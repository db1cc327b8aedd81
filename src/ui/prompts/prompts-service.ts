import { inject, Injector, Service } from '@angular/core';
import type { AlertButton, AlertInput, ToastButton } from '@ionic/core/components';
import { addIcons } from 'ionicons';
import { closeOutline } from 'ionicons/icons';
import { AuthService, PlatformService } from '#core';
import { FocusHelper } from '../events';
import { ActionCancelledError, ignoreCancel } from './action-cancelled-error';
import { AlertHelper } from './alert-helper';
import { anchorSheet, prefersAnchoredSheet } from './anchor-sheet';
import { OverlayFactory } from './overlay-factory';
import type { PromptOptions, SpinnerOptions, ToastPromptOptions } from './prompt-options';
import { ToastPresenter } from './toast-presenter';

type Work<T> = (() => T | PromiseLike<T>) | PromiseLike<T>;

/** What Ionic hands to a button's handler: the fields' texts by name. */
type Entries = { value?: string } | undefined;

const CANCEL: AlertButton = { text: 'Cancel', role: 'cancel' };

/** Every question, notice and wait indicator. A cancelled dialog fails with `ActionCancelledError`. */
@Service()
export class PromptsService {
  private readonly overlays = inject(OverlayFactory);
  private readonly toasts = inject(ToastPresenter);
  private readonly injector = inject(Injector);
  readonly translucent = inject(PlatformService).is('ios');

  constructor() {
    addIcons({ closeOutline });
  }

  /** A handler for `.catch()` that treats a cancelled dialog as a normal end. */
  static consumeCancel(): (error: unknown) => undefined {
    return ignoreCancel;
  }

  /** Shows a wait overlay while some work runs. Tapping it away doesn't stop the work. */
  doInSpinner<T>(work: Work<T>, options?: SpinnerOptions): Promise<T>;
  doInSpinner<T>(work?: Work<T> | null, options?: SpinnerOptions): Promise<T | null>;
  async doInSpinner<T>(work?: Work<T> | null, options?: SpinnerOptions): Promise<T | null> {
    if (!work) return null;
    // Running work that fails while the overlay opens is not unhandled: it is awaited below.
    Promise.resolve(work).catch(() => undefined);
    const spinner = await this.overlays.loading({
      message: 'Please wait...',
      keyboardClose: true,
      backdropDismiss: true,
      ...options,
    });
    await spinner.present();
    try {
      return await (typeof work === 'function' ? work() : work);
    } finally {
      await spinner.dismiss();
    }
  }

  /** Shows a toast in place of the one that is showing. */
  async notifyMessage(options: ToastPromptOptions): Promise<HTMLIonToastElement> {
    const { buttons = [], closeButton, position = 'top', keyboardClose, ...rest } = options;
    // Ionic would close the on-screen keyboard by giving the focus to the toast.
    if (keyboardClose) FocusHelper.blur();
    const closable = buttons.some(
      ({ icon, role }) => icon?.includes('close') || role?.includes('destructive'),
    );
    const close: ToastButton = {
      side: 'start',
      icon: 'close-outline',
      role: 'destructive',
      htmlAttributes: { 'aria-label': 'Close' },
    };
    const toast = await this.overlays.toast({
      position,
      cssClass: position,
      color: 'primary',
      duration: 5000,
      ...rest,
      buttons: closeButton === false || closable ? buttons : [...buttons, close],
    });
    await this.toasts.present(toast);
    return toast;
  }

  /** A notice. It completes on "Done" and on any button of the caller's. */
  async notifyMessageAlert(options: PromptOptions): Promise<void> {
    const { buttons = [], cancelLabel, proceedLabel } = options;
    await this.ask({ header: 'Are you sure?', backdropDismiss: false, ...options }, (answer) => [
      ...buttons,
      ...(cancelLabel ? [{ ...CANCEL, text: cancelLabel }] : []),
      { text: proceedLabel || 'Done', role: 'default', handler: () => answer(undefined) },
    ]);
  }

  /** Asks for a text. A blank one fails without an error value, unless `allowBlank` is set. */
  async promptValue(options: PromptOptions = {}): Promise<string> {
    const { buttons = [], actionLabel, allowBlank, input } = options;
    const field = entryField('Enter value here', input);
    const role = buttons.some((button) => button.role === 'default') ? undefined : 'default';
    const text = await this.ask<string>(
      { message: 'Please enter the value.', ...options, inputs: [field] },
      (answer) => [
        CANCEL,
        ...buttons,
        {
          text: actionLabel || 'Submit',
          role,
          handler: (entries: Entries) => answer(String(entries?.value ?? field.value ?? '')),
        },
      ],
    );
    // A button of the caller's closed the dialog, so nothing was submitted.
    if (text === undefined) throw new ActionCancelledError();
    return allowBlank || text.trim() ? text : Promise.reject();
  }

  /** Lets the user retype a value and answers whether it is exactly the expected one. */
  async verifyValue(expected: string, options: PromptOptions = {}): Promise<boolean> {
    const inputs = [entryField('Enter confirmation here', options.input)];
    const text = await this.ask<string>(
      { header: 'Please confirm the value.', ...options, inputs },
      (answer) => [CANCEL, confirmButton(options, answer)],
    );
    return text === expected;
  }

  /** Checks the signed-in user's password; a wrong one fails with the provider's failure. */
  async verifyPassword(options: PromptOptions = {}): Promise<void> {
    const auth = this.injector.get(AuthService);
    const email = auth.getUser()?.local?.email;
    if (!email) throw new Error('There is no e-mail sign-in whose password could be confirmed.');

    const inputs: AlertInput[] = [
      {
        type: 'text',
        placeholder: 'Username',
        disabled: true,
        value: email,
        ...options.input,
        name: 'username',
      },
      entryField('Confirm your password', { type: 'password', ...options.input }),
    ];
    const verify = async (password: string) => {
      // Another device may have changed the address since this page knows it.
      const address = (await auth.renew())?.local.email ?? email;
      return auth.getProvider('local').verify(address, password);
    };
    await this.ask<unknown>(
      { header: 'Please confirm your current password.', ...options, inputs },
      (answer) => [
        CANCEL,
        confirmButton(options, async (password) => {
          const check = verify(password);
          // The dialog stays until the check has ended, whichever way.
          await Promise.allSettled([check]);
          answer(check);
        }),
      ],
    );
  }

  /** Offers the caller's buttons, or "Yes", and completes once the dialog has closed. */
  async promptChoice(options: PromptOptions = {}): Promise<void> {
    const { buttons, cancelLabel, cancelVisible, cancelHandler } = options;
    const cancellable = !buttons?.length || (cancelVisible ?? !!cancelLabel);
    const alert = await this.createAlert({
      header: buttons && buttons.length > 1 ? 'Choose an option' : 'Continue?',
      ...options,
      backdropDismiss: options.backdropDismiss !== false || cancelVisible === false,
      buttons: [
        ...(cancellable ? [{ ...CANCEL, text: cancelLabel || 'Cancel' }] : []),
        ...(buttons ?? [{ text: options.defaultProceedLabel || 'Yes', role: 'default' }]),
      ],
    });
    const [dismissal] = await Promise.all([alert.onDidDismiss(), alert.present()]);
    if (proceeded(dismissal)) return;
    if (!cancelHandler) throw new ActionCancelledError();
    await cancelHandler(dismissal.role === 'cancel' ? dismissal.data?.values : dismissal);
  }

  verifyProceed(options: PromptOptions = {}): Promise<void> {
    return this.promptChoice({
      header: 'Are you sure?',
      backdropDismiss: false,
      defaultProceedLabel: options.proceedLabel,
      ...options,
    });
  }

  /** Settles with the first answer; with none when another button proceeds. */
  private ask<T>(
    options: PromptOptions,
    makeButtons: (answer: (value: T | Promise<T>) => void) => AlertButton[],
  ): Promise<T | undefined> {
    return new Promise((resolve, reject) => {
      this.createAlert({ ...options, buttons: makeButtons(resolve) })
        .then((alert) => Promise.all([alert.onWillDismiss(), alert.present()]))
        .then(([dismissal]) => {
          if (proceeded(dismissal)) resolve(undefined);
          else reject(new ActionCancelledError());
        }, reject);
    });
  }

  private async createAlert(options: PromptOptions): Promise<HTMLIonAlertElement> {
    const {
      anchor,
      cancelLabel,
      proceedLabel,
      defaultProceedLabel,
      actionLabel,
      input,
      allowBlank,
      cancelVisible,
      cancelHandler,
      ...passedOn
    } = options;
    const alert = await this.overlays.alert({ translucent: this.translucent, ...passedOn });
    if (anchor && prefersAnchoredSheet()) anchorSheet(alert, anchor.getBoundingClientRect());
    AlertHelper.initDefaultActions(alert);
    return alert;
  }
}

/** Only a button's dismissal carries the fields' values, which tells it from any other closing. */
function proceeded({ data, role }: { data?: object; role?: string }): boolean {
  return !!data && 'values' in data && role !== 'cancel' && role !== 'backdrop';
}

function entryField(placeholder: string, settings?: AlertInput): AlertInput {
  const attributes = {
    'aria-label': settings?.placeholder || placeholder,
    autocorrect: 'off',
    ...settings?.attributes,
  };
  return { type: 'text', placeholder, ...settings, attributes, name: 'value' };
}

function confirmButton(
  options: PromptOptions,
  submit: (text: string) => void | Promise<void>,
): AlertButton {
  return {
    text: options.actionLabel || 'Confirm',
    role: 'default',
    handler: (entries: Entries) => submit(entries?.value ?? ''),
  };
}
