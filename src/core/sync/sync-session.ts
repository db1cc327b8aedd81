import { filter, firstValueFrom, merge, Subject, takeUntil, type Observable } from 'rxjs';
import type { AuthService, Session } from '../auth';

/** Ties a run to the user who started it. It ends with a sign-out or a change of user. */
export class SyncSession {
  /** Absent when nobody was signed in. */
  readonly userId: string | undefined;
  private readonly stay: Session;
  private readonly closing = new Subject<void>();
  private closed = false;

  constructor(private readonly auth: AuthService) {
    this.userId = auth.isAuthenticated() ? auth.getUserId() : undefined;
    this.stay = auth.getSession();
  }

  get ended(): boolean {
    return this.closed || this.auth.getSession() !== this.stay;
  }

  /** The request's first value. The end of the session cancels it, with whatever was to follow. */
  async request<T>(send: (userId: string) => Observable<T>): Promise<T | undefined> {
    if (this.userId && !this.ended) {
      const end$ = merge(this.auth.rawAuthenticatedUser$, this.closing).pipe(
        filter(() => this.ended),
      );
      const reply$ = send(this.userId).pipe(takeUntil(end$));
      const reply = await firstValueFrom(reply$, { defaultValue: undefined });
      if (!this.ended) return reply;
    }
    throw new Error('Must be authenticated to sync.');
  }

  close(): void {
    this.closed = true;
    this.closing.next();
  }
}
