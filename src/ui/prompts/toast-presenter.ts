import { Service } from '@angular/core';

/** Sees to it that at most one toast is on screen. */
@Service()
export class ToastPresenter {
  private current?: HTMLIonToastElement;
  private turn: Promise<unknown> = Promise.resolve();

  /** Dismisses the toast that is showing, then shows this one. Calls take turns. */
  present(toast: HTMLIonToastElement): Promise<void> {
    const shown = this.turn.then(async () => {
      await this.current?.dismiss();
      this.current = toast;
      void toast.onDidDismiss().then(() => {
        if (this.current === toast) this.current = undefined;
      });
      await toast.present();
    });
    this.turn = shown.catch(() => undefined);
    return shown;
  }
}
