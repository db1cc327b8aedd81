import { InjectionToken } from '@angular/core';
import type { Session } from './auth-service';
import type { User } from './user';

/** Work that must be done before the rest of the application hears of a change of user. */
export interface SessionHook {
  /**
   * The user is about to be signed out without having asked for it, after which local data is
   * cleared. If this fails the user stays, so that nothing is cleared that could not be kept.
   */
  beforeForcedSignOut?(user: User): Promise<void>;
  /** Runs before each `authenticated$`, restores and renewals included. A failure is logged. */
  beforeAuthenticated?(user: User, session: Session): Promise<void>;
}

/** A multi token. `AuthService` injects the hooks, so they cannot inject it in turn. */
export const SESSION_HOOKS = new InjectionToken<readonly SessionHook[]>('SESSION_HOOKS', {
  factory: () => [],
});
