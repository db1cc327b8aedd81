import { Service } from '@angular/core';
import { TaskQueue } from '#util';

/** Sees to it that at most one toast is on screen. */
@Service()
export class ToastPresenter {
  private current?: HTMLIonToastElement;
  private readonly queue = new TaskQueue();

  /** Dismisses the toast that is showing, then shows this one. Calls take turns. */
  present(toast: HTMLIonToastElement): Promise<void> {
    return this.queue.run(async () => {
      await this.current?.dismiss();
      this.current = toast;
      void toast.onDidDismiss().then(() => {
        if (this.current === toast) this.current = undefined;
      });
      await toast.present();
    });
  }
}
