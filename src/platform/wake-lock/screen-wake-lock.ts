import { Service } from '@angular/core';

/** Keeps the screen on in a browser. One that cannot do so ignores the request. */
@Service()
export class ScreenWakeLock {
  private sentinel?: WakeLockSentinel;

  /** The browser lets go by itself whenever the page is hidden. */
  isHeld(): boolean {
    return !!this.sentinel && !this.sentinel.released;
  }

  async enable(): Promise<void> {
    if (!this.isHeld()) this.sentinel = await navigator.wakeLock?.request('screen');
  }

  async disable(): Promise<void> {
    await this.sentinel?.release();
  }
}
