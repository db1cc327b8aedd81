import { inject, Injector, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, interval, merge, startWith } from 'rxjs';
import { AuthService, UnsentItems } from '#core';

const STORE = 'tournaments';
/** No event tells that a server which was down is back. */
const RETRY_MS = 60_000;

/**
 * Sends the tournaments that could not be sent at the next start, when the line returns, and else
 * once a minute: a host who has finished one need not open its page again. Loads their code only if
 * there are any.
 */
@Service()
export class UnsentTournaments {
  private readonly auth = inject(AuthService);
  private readonly injector = inject(Injector);
  private readonly unsent = inject(UnsentItems);

  constructor() {
    this.unsent.sendWith(STORE, () => this.sync());
    merge(this.auth.authenticated$, fromEvent(window, 'online'), interval(RETRY_MS))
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
