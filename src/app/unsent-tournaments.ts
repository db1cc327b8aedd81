import { inject, Injector, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge, startWith } from 'rxjs';
import { AuthService, UnsentItems } from '#core';

const STORE = 'tournaments';

/**
 * Sends the tournaments that were changed offline at the next start, and when the line returns: a
 * host who has finished one need not open its page again. Loads their code only if there are any.
 */
@Service()
export class UnsentTournaments {
  private readonly auth = inject(AuthService);
  private readonly injector = inject(Injector);
  private readonly unsent = inject(UnsentItems);

  constructor() {
    this.unsent.sendWith(STORE, () => this.sync());
    merge(this.auth.authenticated$, fromEvent(window, 'online'))
      .pipe(startWith(null), takeUntilDestroyed())
      .subscribe(() => void this.sendUnsent());
  }

  private async sendUnsent(): Promise<void> {
    if (this.auth.isAuthenticated() && (await this.unsent.count(STORE))) await this.sync();
  }

  /** What fails to be sent stays marked for the next time. */
  private async sync(): Promise<void> {
    try {
      const { TournamentsService } = await import('#tournaments/core');
      await this.injector.get(TournamentsService).sync();
    } catch (error) {
      console.warn(error);
    }
  }
}
