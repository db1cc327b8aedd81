import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { arrowForwardOutline } from 'ionicons/icons';
import { MenuService } from '#shell/menu';
import { MediaService, PromptsService, ScopedTimer } from '#ui';
import { LifeCounterNavigation } from '../../life-counter-navigation';

const WINDOW = 4600;

/**
 * Guards the tools panel's swipe-to-close gesture. It is off while the seats show, so that no stray
 * stroke closes the counter; a swipe to the right switches it on for a few seconds.
 */
@Injectable()
export class MinimizeWindow {
  private readonly menus = inject(MenuService);
  private readonly prompts = inject(PromptsService);
  private readonly navigation = inject(LifeCounterNavigation);
  private readonly life = inject(DestroyRef);
  private readonly timer = new ScopedTimer();
  private toast?: Promise<HTMLIonToastElement>;
  private maySwipe?: boolean;

  readonly isOpen = signal(false);

  constructor() {
    addIcons({ arrowForwardOutline });
    this.preventClose();
    inject(MediaService)
      .whenResized()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.cancelAllowClose());
    this.life.onDestroy(() => {
      void this.menus.swipeGesture(true, 'tools');
      void this.toast?.then((toast) => toast.dismiss());
    });
  }

  allowClose(): void {
    this.setSwipe(true);
  }

  preventClose(): void {
    this.setSwipe(false);
  }

  triggerAllowClose(): void {
    if (this.life.destroyed) return;
    this.allowClose();
    if (!this.isOpen()) this.toast = this.showToast();
    this.isOpen.set(true);
    this.timer.start(WINDOW, () => this.cancelAllowClose());
  }

  cancelAllowClose(): void {
    this.timer.cancel();
    this.isOpen.set(false);
    this.preventClose();
  }

  /** Closes the tools outlet. The game stays stored. */
  closeLifeCounter(): Promise<unknown> {
    this.allowClose();
    return this.navigation.close();
  }

  private setSwipe(maySwipe: boolean): void {
    // A handler that runs after the page has gone must not switch the gesture off for good.
    if (this.life.destroyed || maySwipe === this.maySwipe) return;
    this.maySwipe = maySwipe;
    void this.menus.swipeGesture(maySwipe, 'tools');
  }

  private showToast(): Promise<HTMLIonToastElement> {
    return this.prompts.notifyMessage({
      message: 'Swipe again to minimize Life Counter',
      color: 'dark',
      closeButton: false,
      icon: 'arrow-forward-outline',
      cssClass: 'align-center top',
      duration: 2500,
      buttons: [
        { text: 'Minimize now', role: 'destructive', handler: () => void this.closeLifeCounter() },
      ],
    });
  }
}
