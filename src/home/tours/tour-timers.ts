/** The timers of a tour's hooks, which can be cancelled together. */
export class TourTimers {
  private readonly cancels = new Set<() => void>();

  /** Runs `action` after `ms`. The promise resolves then, or when the timer is cancelled. */
  after(ms: number, action?: () => void): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(handle);
        this.cancels.delete(end);
        resolve();
      };
      const handle = setTimeout(() => {
        end();
        action?.();
      }, ms);
      this.cancels.add(end);
    });
  }

  cancel(): void {
    for (const cancel of this.cancels) cancel();
  }
}
