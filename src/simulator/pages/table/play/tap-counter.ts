import { AppGestureConfig } from '#platform';
import { ScopedTimer } from '#ui';

/** Holds a tap back until it is clear whether it begins a double tap. Needs an injection context. */
export class TapCounter {
  private readonly timer = new ScopedTimer();
  private waiting?: { key: string; count: number; act: (count: number) => void };

  /** @param key Tells one card from another. A tap on another card lets the waiting one act. */
  tap(key: string, act: (count: number) => void, count?: number): void {
    if (this.waiting?.key !== key) this.flush();
    this.waiting = { key, act, count: count ?? (this.waiting?.count ?? 0) + 1 };
    this.timer.start(AppGestureConfig.TAP_INTERVAL + 1, () => this.flush());
  }

  private flush(): void {
    const { waiting } = this;
    this.waiting = undefined;
    this.timer.cancel();
    waiting?.act(waiting.count);
  }
}
