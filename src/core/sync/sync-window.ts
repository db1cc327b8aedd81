const WINDOW = 3000;

/** Lets a request for a run through when none came in the last three seconds. */
export class SyncWindow {
  private timer?: ReturnType<typeof setTimeout>;
  private isOwed = false;

  constructor(private readonly run: () => Promise<void>) {}

  /**
   * A call inside the window resolves at once and starts the window again. With `catchUp` it is
   * made up for by one run at the window's end.
   */
  request({ catchUp = false } = {}): Promise<void> {
    const isOpen = this.timer !== undefined;
    this.isOwed ||= isOpen && catchUp;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.end(), WINDOW);
    return isOpen ? Promise.resolve() : this.run();
  }

  /** Forgets the window, so that the next request runs at once. */
  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.isOwed = false;
  }

  private end(): void {
    const { isOwed } = this;
    this.cancel();
    if (isOwed) void this.run();
  }
}
