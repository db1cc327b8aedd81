import { inject, Service } from '@angular/core';
import { AuthService, LegacyUserService, type LocalSignIn, type UserProfile } from '#core';
import { TaskQueue } from '#util';

export interface AccountChange {
  profile?: UserProfile;
  local?: Pick<LocalSignIn, 'email' | 'password'>;
}

/**
 * Saves changes to the signed-in account. The back end takes the record whole, so one that is out
 * of date would undo an earlier change, also that of another device: saves take turns, and each
 * renews the record first.
 */
@Service()
export class AccountWriter {
  private readonly auth = inject(AuthService);
  private readonly users = inject(LegacyUserService);
  private readonly queue = new TaskQueue();

  save({ profile, local }: AccountChange): Promise<void> {
    const session = this.auth.getSession();
    const signedInUser = () => (session === this.auth.getSession() ? this.auth.getUser() : null);
    return this.queue.run(async () => {
      const user = signedInUser() && (await this.auth.renew());
      if (!user) throw new Error('The account could not be renewed.');
      // A copy, or a change that was refused would go out with the next one.
      const copy = structuredClone(user);
      Object.assign(copy.profile, profile);
      Object.assign(copy.local, local);
      const stored = await this.users.saveUser(copy);
      if (await this.auth.refresh({ await: true })) return;
      const stale = signedInUser();
      if (stale) this.auth.setAuthenticated({ ...stale, ...stored, token: stale.token });
    });
  }
}
