export class RefresherHelper {
  /** Ends a pull-to-refresh gesture when its work has ended, well or badly. */
  static async handle<T>(event: Event | null | undefined, work: T | PromiseLike<T>): Promise<T> {
    // A refresher's event carries `complete` in its detail; the target may be a page that relays it.
    const { detail, target } = (event ?? {}) as { detail?: Completable; target?: Completable };
    try {
      return await work;
    } finally {
      if (detail?.complete) detail.complete();
      else target?.complete?.();
    }
  }
}

type Completable = { complete?: () => unknown } | null;
