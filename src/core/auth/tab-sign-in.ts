import { ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { concatMap } from 'rxjs';
import { RELOAD_PAGE } from '#platform';
import { StorageService } from '../storage';
import { AuthService } from './auth-service';
import { SESSION_HOOKS } from './session-hooks';

/** Follows the sign-ins and sign-outs of other tabs: the disk holds one user's data at a time. */
@Service()
export class TabSignIn {
  private readonly auth = inject(AuthService);
  private readonly storage = inject(StorageService);
  private readonly hooks = inject(SESSION_HOOKS);
  private readonly reload = inject(RELOAD_PAGE);
  private readonly errors = inject(ErrorHandler);

  constructor() {
    this.auth.rememberMeStrategy.changeElsewhere$
      .pipe(
        concatMap(({ userId, leaverId }) =>
          this.follow(userId, leaverId).catch((error) => this.errors.handleError(error)),
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  private async follow(userId?: string, leaverId?: string): Promise<void> {
    const user = this.auth.getUser();
    if (userId && !user) await this.auth.refresh();
    else if (!userId || userId !== user?.id) await this.leave(leaverId);
  }

  /**
   * Not by signing out here too: a tab that slept hears of it late, and would clear what the next
   * user has stored since. If unsent edits can't be set aside, the page stays, and they with it.
   */
  private async leave(leaverId?: string): Promise<void> {
    this.storage.stopWriting();
    const user = this.auth.getUser();
    // Whoever asked for the sign-out has agreed to lose what is unsent, and expects a clean device.
    const hooks = user?.id === leaverId ? [] : this.hooks;
    for (const hook of hooks) if (user) await hook.beforeForcedSignOut?.(user);
    this.reload();
  }
}
