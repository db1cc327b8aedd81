import type {
  AlertButton,
  AlertInput,
  AlertOptions,
  LoadingOptions,
  ToastButton,
  ToastOptions,
} from '@ionic/core/components';
import type { WithMessage } from './overlay-factory';

/** The options of a dialog; those of Ionic's alert are passed on. */
export interface PromptOptions extends Omit<WithMessage<AlertOptions>, 'buttons'> {
  buttons?: AlertButton[];
  /** On a desktop the dialog opens at this control, not in the middle of the screen. */
  anchor?: Element;
  cancelLabel?: string;
  proceedLabel?: string;
  /** The text of the only button of a choice without buttons of the caller's. */
  defaultProceedLabel?: string;
  /** The text of the button that submits an entry. */
  actionLabel?: string;
  /** Merged into the entry field. */
  input?: AlertInput;
  allowBlank?: boolean;
  cancelVisible?: boolean;
  /** Called when a choice is cancelled, which then completes instead of failing. */
  cancelHandler?: (dismissal: unknown) => unknown;
}

export interface ToastPromptOptions extends Omit<WithMessage<ToastOptions>, 'buttons'> {
  buttons?: ToastButton[];
  /** False leaves out the automatic close button. */
  closeButton?: boolean;
}

export type SpinnerOptions = WithMessage<LoadingOptions>;
