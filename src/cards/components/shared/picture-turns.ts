import { type DestroyRef, Service, type Signal, signal } from '@angular/core';

/** About a row of tiles. */
export const PICTURES_PER_FRAME = 6;

/**
 * Lets the images of new tiles and rows begin after those have been painted, a few with each frame.
 * A browser draws nothing while it takes in images, and a screenful of drawn ones keeps it long.
 */
@Service()
export class PictureTurns {
  private readonly waiting = new Set<() => void>();
  private isScheduled = false;

  /** Becomes true when the caller's turn has come. A caller that is destroyed gives up its place. */
  take(caller: DestroyRef): Signal<boolean> {
    const hasTurn = signal(false);
    const begin = () => hasTurn.set(true);
    this.waiting.add(begin);
    caller.onDestroy(() => this.waiting.delete(begin));
    this.schedule();
    return hasTurn.asReadonly();
  }

  private schedule(): void {
    if (this.isScheduled || !this.waiting.size) return;
    this.isScheduled = true;
    // A frame's callbacks run before it is painted, and their timers after.
    requestAnimationFrame(() => setTimeout(() => this.release()));
  }

  private release(): void {
    for (const begin of [...this.waiting].slice(0, PICTURES_PER_FRAME)) {
      this.waiting.delete(begin);
      begin();
    }
    this.isScheduled = false;
    this.schedule();
  }
}
