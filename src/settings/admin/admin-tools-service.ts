import { inject, Service } from '@angular/core';
import { DynamicStore } from '#core';
import { ActionCancelledError, PromptsService } from '#ui';

export interface AdminToolsState {
  segment: string;
  filterTerm: string;
  /** An action of `perform` is under way. */
  working: boolean;
}

/**
 * The state of the admin tools. A store ends with its owner, so if the page owned this one, closing
 * it during an action would leave `working` set for good.
 */
@Service()
export class AdminToolsService {
  private readonly prompts = inject(PromptsService);
  private readonly store = DynamicStore.createStore<AdminToolsState>({
    name: 'admin-tools',
    reentrant: true,
    initialState: { segment: 'notify', filterTerm: '', working: false },
  });

  readonly segment$ = this.store.query.select('segment');
  readonly segment = this.store.query.signal('segment');
  readonly filterTerm = this.store.query.signal('filterTerm');
  readonly working = this.store.query.signal('working');

  updateSegment(segment: string): void {
    this.store.update({ segment });
  }

  updateFilterTerm(filterTerm: string): void {
    this.store.update({ filterTerm });
  }

  /** Runs one action at a time. A failure becomes a toast, and a cancelled dialog ends it quietly. */
  async perform<T>(action: () => Promise<T>, { errorMessage = '' } = {}): Promise<T | undefined> {
    if (this.store.getValue().working) throw new Error('Already working or form invalid.');
    this.store.update({ working: true });
    try {
      return await action();
    } catch (error) {
      if (!(error instanceof ActionCancelledError)) {
        console.error(error);
        const reason = (error as Error | undefined)?.message || String(error);
        this.toast(`${errorMessage} ${reason}`, { color: 'danger' });
      }
      return undefined;
    } finally {
      this.store.update({ working: false });
    }
  }

  /** Doesn't wait for the toast to slide in, which would hold up the next action. */
  toast(message: string, options?: { color: string }): void {
    void this.prompts.notifyMessage({ message, position: 'bottom', ...options });
  }
}
