import { inject, Injectable, signal } from '@angular/core';
import { ScopedTimer } from '#ui';
import { DomEvents } from '#util';
import { LifeCounterService } from '../../game/life-counter-service';
import { MinimizeWindow } from './minimize-window';

/** "default" is the menu; the others but "off" are its panels. */
export type OverlayName = 'off' | 'default' | 'timer' | 'history' | 'dice' | 'help';

export const OVERLAY_FADE = 300;

/** Which overlay covers the seats. */
@Injectable()
export class CounterOverlay {
  private readonly service = inject(LifeCounterService);
  private readonly minimize = inject(MinimizeWindow);
  private readonly fade = new ScopedTimer();

  readonly name = signal<OverlayName>('off');
  readonly isDismissing = signal(false);

  displayOverlay(name: OverlayName, event?: Event): void {
    this.minimize.cancelAllowClose();
    this.service.track('overlay-show', name);
    DomEvents.stopPropagation(event);
    this.show(name);
    if (name !== 'off') this.minimize.allowClose();
  }

  /** Goes from a panel back to the menu. The menu, and with `close` a panel too, fades out. */
  dismissOverlay(event?: Event, close = false): void {
    this.minimize.preventClose();
    DomEvents.stopPropagation(event);
    if (this.name() === 'off' || this.isDismissing()) return;
    if (!close && this.name() !== 'default') {
      this.minimize.allowClose();
      return this.show('default');
    }
    this.isDismissing.set(true);
    this.fade.start(OVERLAY_FADE, () => this.show('off'));
  }

  close(): void {
    this.dismissOverlay(undefined, true);
  }

  private show(name: OverlayName): void {
    this.fade.cancel();
    this.isDismissing.set(false);
    if (name !== 'dice') this.service.clearDiceResult();
    this.name.set(name);
  }
}
