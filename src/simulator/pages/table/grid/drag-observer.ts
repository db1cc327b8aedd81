import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { ScopedTimer, ScrollLock } from '#ui';
import type { GridCard } from './grid-events';

/** The click that ends a drag comes within this time, and is no tap. */
const SETTLE_MS = 50;

/** The card that is being dragged, shared by all grids of a table. */
@Injectable()
export class DragObserver {
  private readonly scrollLock = inject(ScrollLock);
  private readonly timer = new ScopedTimer();

  /** The dragged card, until a moment after its release. */
  readonly dragging = signal<GridCard | undefined>(undefined);
  /** Ends with the release itself. */
  readonly isHeld = signal(false);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.unlockScrolling());
  }

  started(card: GridCard): void {
    this.timer.cancel();
    this.scrollLock.isDragging = true;
    this.dragging.set(card);
    this.isHeld.set(true);
  }

  ended(): void {
    this.isHeld.set(false);
    if (!this.dragging()) return;
    this.timer.start(SETTLE_MS, () => {
      this.unlockScrolling();
      this.dragging.set(undefined);
    });
  }

  unlockScrolling(): void {
    this.scrollLock.isDragging = false;
  }
}
