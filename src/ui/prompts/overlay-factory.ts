import { inject, Injector, Service } from '@angular/core';
import {
  type ActionSheetOptions,
  type AlertOptions,
  IonicSafeString,
  type LoadingOptions,
  type ToastOptions,
} from '@ionic/core/components';
import { returningFocusInPlace } from '#platform';
import { Markup } from '../markup';

/** A text is shown as it is; only what `html` made is read as markup. */
export type Message = string | Markup;

export type WithMessage<Options> = Omit<Options, 'message'> & { message?: Message | null };

/** Creates Ionic's overlays, whose code stays out of the first load. */
@Service()
export class OverlayFactory {
  private readonly injector = inject(Injector);
  private readonly loadAlert = loader(() => import('@ionic/angular/alert-controller'));
  private readonly loadToast = loader(() => import('@ionic/angular/toast-controller'));
  private readonly loadLoading = loader(() => import('@ionic/angular/loading-controller'));
  private readonly loadActionSheet = loader(() => import('@ionic/angular/action-sheet-controller'));

  /**
   * Loads them all ahead, so that a toast can say that something can't be loaded. Firefox remembers
   * a failed import: a menu that was first opened offline would stay away until a reload.
   */
  load(): Promise<unknown> {
    const loads = [this.loadToast, this.loadActionSheet, this.loadAlert, this.loadLoading];
    return Promise.all(loads.map((load) => load()));
  }

  async alert(options: WithMessage<AlertOptions>): Promise<HTMLIonAlertElement> {
    const { AlertController } = await this.loadAlert();
    return returningFocusInPlace(
      this.injector.get(AlertController).create(withSafeMessage(options)),
    );
  }

  async toast(options: WithMessage<ToastOptions>): Promise<HTMLIonToastElement> {
    const { ToastController } = await this.loadToast();
    const toast = await this.injector.get(ToastController).create(withSafeMessage(options));
    // Ionic gives Escape to the newest overlay that has an index. A toast would take it from the
    // sheet below, and do nothing with it.
    toast.overlayIndex = 0;
    return toast;
  }

  async loading(options: WithMessage<LoadingOptions>): Promise<HTMLIonLoadingElement> {
    const { LoadingController } = await this.loadLoading();
    return returningFocusInPlace(
      this.injector.get(LoadingController).create(withSafeMessage(options)),
    );
  }

  async actionSheet(options: ActionSheetOptions): Promise<HTMLIonActionSheetElement> {
    const { ActionSheetController } = await this.loadActionSheet();
    return returningFocusInPlace(this.injector.get(ActionSheetController).create(options));
  }
}

/**
 * Ionic's global switch for HTML in messages stays off, so that a message is plain wherever
 * it is made. Each overlay keeps a copy of that switch, which we turn on for markup alone.
 */
function withSafeMessage<Options>({ message, ...options }: WithMessage<Options>) {
  const isMarkup = message instanceof Markup;
  return {
    ...options,
    message: isMarkup ? new IonicSafeString(message.toString()) : (message ?? undefined),
    customHTMLEnabled: isMarkup,
  };
}

/**
 * Shares one import among its callers: two imports of a module may settle in either order, which
 * would let an earlier message cover a later one. A failed import is tried again.
 */
function loader<Module>(load: () => Promise<Module>): () => Promise<Module> {
  let loading: Promise<Module> | undefined;
  return () =>
    (loading ??= load().catch((error: unknown) => {
      loading = undefined;
      throw error;
    }));
}
