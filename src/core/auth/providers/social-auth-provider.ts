/*
 * Forwards the operations of a social provider to the one shared `FirebaseAuthProvider`, adding
 * the name and scopes that the subclass supplies. The subclasses hold no sign-in state of their
 * own here, so logging out through one ends the identity service's session for the others too.
 */
import { inject } from '@angular/core';
import type { IdentityProviderName } from '#platform';
import type { User } from '../user';
import { AuthProvider } from './auth-provider';
import { FirebaseAuthProvider } from './firebase-auth-provider';

/** What Apple, Facebook and Google have in common: the cloud identity provider does the work. */
export abstract class SocialAuthProvider extends AuthProvider {
  protected readonly cloud = inject(FirebaseAuthProvider);
  protected abstract readonly scopes: string[];

  abstract override getName(): IdentityProviderName;

  isAvailable(): boolean {
    return this.cloud.isAvailable();
  }

  override init(): Promise<void> {
    return this.cloud.init();
  }

  login({ email }: { email?: string } = {}): Promise<User> {
    return this.cloud.login(this.getName(), { email, scopes: this.scopes });
  }

  connect(): Promise<User | null> {
    return this.cloud.connect(this.getName());
  }

  logout(): Promise<void> {
    return this.cloud.logout();
  }

  verify(): Promise<boolean> {
    return this.cloud.verify();
  }

  async refresh(): Promise<unknown> {
    // `verify` gives false instead of rejecting, so the failure has to be raised here for callers
    // that expect a rejection.
    if (!(await this.verify())) throw new Error('Not authenticated');
    return true;
  }
}
