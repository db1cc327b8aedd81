/** The coming result of a delayed call. It never settles once the call is cancelled. */
export interface TimerHandle<T = unknown> extends Promise<T> {
  /** Whether the call was stopped; one that is already due runs all the same. */
  cancel(): boolean;
}

export class Timer {
  static fn<T>(
    callback: () => T,
    ms = 0,
    { onCancel }: { onCancel?: () => void } = {},
  ): TimerHandle<Awaited<T>> {
    const created = Date.now();
    let cancelled = false;
    let pending: ReturnType<typeof setTimeout> | undefined;

    const result = new Promise<Awaited<T>>((resolve, reject) => {
      pending = setTimeout(() => {
        pending = undefined;
        try {
          resolve(callback() as Awaited<T>);
        } catch (error) {
          reject(error);
        }
      }, ms);
    });

    const cancel = () => {
      if (cancelled) return true;
      cancelled = true;
      if (pending === undefined || Date.now() - created >= ms) return false;
      clearTimeout(pending);
      onCancel?.();
      return true;
    };
    return Object.assign(result, { cancel });
  }

  /** Hands a failure to the application's error handler without stopping the caller. */
  static raise(error: unknown): void {
    void Timer.fn(() => {
      throw error;
    });
  }
}
