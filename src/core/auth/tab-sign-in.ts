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
    this.auth.rememberMeStrategy.userIdElsewhere$
      .pipe(
        concatMap((id) => this.follow(id).catch((error) => this.errors.handleError(error))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  private async follow(userId: string | undefined): Promise<void> {
    const user = this.auth.getUser();
    if (userId && !user) await this.auth.refresh();
    else if (!userId || userId !== user?.id) await this.leave();
  }

  /**
   * Not by signing out here too: a tab that slept hears of it late, and would clear what the next
   * user has stored since. If unsent edits can't be set aside, the page stays, and they with it.
   */
  private async leave(): Promise<void> {
    this.storage.stopWriting();
    const user = this.auth.getUser();
    for (const hook of this.hooks) if (user) await hook.beforeForcedSignOut?.(user);
    this.reload();
  }
}
