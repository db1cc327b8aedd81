import { DestroyRef, inject } from '@angular/core';

/** A restartable timeout that ends with the component, directive or pipe that created it. */
export class ScopedTimer {
  private handle?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.cancel());
  }

  get pending(): boolean {
    return this.handle !== undefined;
  }

  /** Replaces the run that is still waiting, if there is one. */
  start(ms: number, run?: () => void): void {
    this.cancel();
    this.handle = setTimeout(() => {
      this.handle = undefined;
      run?.();
    }, ms);
  }

  cancel(): void {
    clearTimeout(this.handle);
    this.handle = undefined;
  }
}
