import { afterEveryRender, inject, Injector, Service } from '@angular/core';
import { TaskQueue } from '#util';
import { MediaService } from '../media';
import { heightOfBottomBars, heightOfTopBars } from './screen-bars';

/** Sees to it that at most one toast is on screen, and that it covers no bar of the page. */
@Service()
export class ToastPresenter {
  private readonly injector = inject(Injector);
  private readonly media = inject(MediaService);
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
      if (toast.position === 'bottom') this.followFooter(toast);
      // On a wider screen the buttons of the header stand beside a message.
      const isPhone = this.media.isMedia('<sm');
      if (toast.position === 'top' && isPhone) followHeader(toast);
      await toast.present();
    });
  }

  /** A toast at the bottom may stay for long, while the pages under it change. */
  private followFooter(toast: HTMLIonToastElement): void {
    place(toast, 'bottom', heightOfBottomBars());
    const following = afterEveryRender(
      { earlyRead: heightOfBottomBars, write: (height) => place(toast, 'bottom', height) },
      { injector: this.injector },
    );
    void toast.onDidDismiss().then(() => following.destroy());
  }
}

/** A header that scrolls with its page moves at any frame, which no event reports. */
function followHeader(toast: HTMLIonToastElement): void {
  place(toast, 'top', heightOfTopBars());
  requestAnimationFrame(() => toast.isConnected && followHeader(toast));
}

/** Ionic places a toast within its element, and cuts off what slides in from outside of it. */
function place({ style }: HTMLIonToastElement, side: 'top' | 'bottom', bars: number): void {
  if (side === 'top') style.top = `${bars}px`;
  style.height = `calc(100% - ${bars}px)`;
  // The bars reach into the safe area, so the toast needn't keep off it too.
  if (bars) style.setProperty(`--ion-safe-area-${side}`, '0px');
  else style.removeProperty(`--ion-safe-area-${side}`);
}
