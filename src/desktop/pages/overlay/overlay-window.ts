import { inject, Injectable, signal } from '@angular/core';
import { DesktopBridgeService } from '#core';
import { ScopedTimer } from '#ui';
import type { CardRow } from './overlay-rows';

/** What the overlay asks of the desktop shell's windows. Each kind of message is debounced. */
@Injectable()
export class OverlayWindow {
  private readonly bridge = inject(DesktopBridgeService);
  private readonly timers = {
    card: new ScopedTimer(),
    visibility: new ScopedTimer(),
    settings: new ScopedTimer(),
    size: new ScopedTimer(),
  };

  readonly opacity = signal(1);
  readonly zoom = signal(0.8);
  height = 800;
  /** The element whose width the window takes. */
  content?: HTMLElement;

  showCard(card: CardRow): void {
    this.timers.card.start(15, () => this.bridge.sendToMain('mtga-show-card-overlay', card));
  }

  hideCard(): void {
    this.timers.card.start(20, () => this.bridge.sendToMain('mtga-hide-card-overlay'));
  }

  setVisible(show: boolean): void {
    const channel = show ? 'mtga-show-overlay' : 'mtga-hide-overlay';
    this.timers.visibility.start(100, () => this.bridge.sendToMain(channel));
    this.resize();
  }

  viewOverlaySettings(): void {
    this.timers.settings.start(100, () => this.bridge.sendToMain('navigate-overlay-settings'));
  }

  resize(): void {
    this.timers.size.start(50, () => {
      const width = Math.ceil((this.content?.offsetWidth ?? 0) * this.zoom());
      // A hidden page measures nothing, and must not shrink the window to that.
      if (width) this.bridge.sendToMain('mtga-resize-overlay', { width, height: this.height });
    });
  }
}
