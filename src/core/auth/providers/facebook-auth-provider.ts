/*
 * Signs in with Facebook through the shared cloud provider and adds a fallback. When the identity
 * service reports a credential conflict, the access token carried by that error goes to the back
 * end's `facebook-native` path, and the account in the reply is signed in from here. Other
 * failures reach the caller unchanged.
 */
import { Service } from '@angular/core';
import type { IdentityUser } from '#platform';
import { RestApi } from '../../api';
import { AuthServiceAddress } from '../auth-service-address';
import type { User } from '../user';
import { CredentialConflictError } from './auth-errors';
import { accountOf, type SignInReply } from './sign-in-reply';
import { SocialAuthProvider } from './social-auth-provider';

@Service()
export class FacebookAuthProvider extends SocialAuthProvider {
  private readonly api = new RestApi(AuthServiceAddress);
  protected readonly scopes = ['public_profile', 'email'];

  getName() {
    return 'facebook' as const;
  }

  override async login(options: { email?: string } = {}): Promise<User> {
    try {
      return await super.login(options);
    } catch (error) {
      if (!(error instanceof CredentialConflictError)) throw error;
      return this.loginWithAccessToken(error.credential?.accessToken, options.email);
    }
  }

  /**
   * Gives the identity service's user itself, where the inherited method gives only `true`.
   */
  override refresh(): Promise<IdentityUser | null> {
    return this.cloud.refresh();
  }

  /** The identity service knows the address under another credential; our back end can still. */
  private async loginWithAccessToken(access_token?: string, email?: string): Promise<User> {
    if (!access_token) throw new Error('No authResponse received from Facebook auth attempt');
    const path = ['auth', 'facebook-native', 'authenticate'];
    const reply = this.api.post<SignInReply>(path, { access_token, email });
    // `signedIn$` stays silent for this sign-in, since the cloud provider takes no part in it.
    return this.setAuthUser(await accountOf(reply, 'social'));
  }
}
