import { signal } from '@angular/core';

export type LastSyncState = 'running' | 'failed' | 'done';

/**
 * Says whether a user's list is known. While its last sync is not `done`, an empty store doesn't
 * mean that the user has nothing.
 *
 *     const end = this.lastSync.begin();
 *     await this.loadList().then(() => end('done'), () => end('failed'));
 */
export class LastSync {
  private readonly current = signal<LastSyncState>('running');
  private latest?: object;

  /** `running` until the first sync has ended, and while one follows a failure. */
  readonly state = this.current.asReadonly();

  /** Gives the function that ends this sync. It does nothing after a later `begin` or `reset`. */
  begin(): (state: 'failed' | 'done') => void {
    const sync = (this.latest = {});
    // A list that is known stays known while it is renewed, or its page would flicker.
    if (this.current() === 'failed') this.current.set('running');
    return (state) => {
      if (this.latest === sync) this.current.set(state);
    };
  }

  /** For a sign-out: the next user's list is not known yet. */
  reset(): void {
    this.latest = undefined;
    this.current.set('running');
  }
}
