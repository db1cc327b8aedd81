import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { delay, filter, race, take, takeUntil, timer } from 'rxjs';
import { Timer } from '#util';
import { type Message, OverlayFactory } from './overlay-factory';
import { ToastPresenter } from './toast-presenter';

export interface UndoOptions {
  /** Milliseconds until the toast is shown; 500 unless given. */
  delayPresent?: number | null;
  /** Milliseconds between a choice and the call of the undo function or of `onDidDismiss`. */
  delayCallback?: number | null;
  onDidDismiss?: (choice: { undo: boolean }) => unknown;
}

const DURATION_MS = 4000;
const CLOSE_AFTER_NAVIGATION_MS = 500;

/** Offers a short-lived way back after an action that has changed the user's data. */
@Service()
export class UndoToastService {
  private readonly overlays = inject(OverlayFactory);
  private readonly presenter = inject(ToastPresenter);
  private readonly router = inject(Router);

  constructor() {
    addIcons({ close });
  }

  /** Resolves once the toast is on screen. */
  async displayUndo(
    message: Message,
    undo: () => unknown,
    options: UndoOptions = {},
  ): Promise<void> {
    if (!undo) throw new Error('Callback was not supplied for undo.');
    await Timer.fn(() => this.show(message, undo, options), options.delayPresent ?? 500);
  }

  /** The same, but resolves once the toast has gone and the undo, if chosen, has been called. */
  offerUndo(message: Message, undo: () => unknown): Promise<void> {
    return new Promise((resolve, reject) => {
      this.displayUndo(message, undo, { onDidDismiss: () => resolve() }).catch(reject);
    });
  }

  private async show(message: Message, undo: () => unknown, options: UndoOptions): Promise<void> {
    const later = (run: () => unknown) => void Timer.fn(run, options.delayCallback ?? 0);
    let chosen = false;
    const choose = () => {
      if (!chosen) later(undo);
      chosen = true;
    };
    const toast = await this.overlays.toast({
      message,
      color: 'primary',
      duration: DURATION_MS,
      position: 'top',
      cssClass: 'top',
      buttons: [
        { icon: 'close', side: 'start', htmlAttributes: { 'aria-label': 'Close' } },
        { text: 'Undo', role: 'undo', side: 'end', handler: choose },
      ],
    });

    // Internal navigations leave the URL unchanged, and don't dismiss the undo toast.
    const url = this.router.url;
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd && event.urlAfterRedirects !== url),
        take(1),
        takeUntil(race(toast.onWillDismiss(), timer(DURATION_MS))),
        delay(CLOSE_AFTER_NAVIGATION_MS),
      )
      .subscribe(() => void toast.dismiss());
    void toast.onDidDismiss().then(() => later(() => options.onDidDismiss?.({ undo: chosen })));
    await this.presenter.present(toast);
  }
}
