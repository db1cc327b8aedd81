/*
 * Supplies the name and scopes with which the shared social sign-in reaches Apple.
 */
import { Service } from '@angular/core';
import { SocialAuthProvider } from './social-auth-provider';

@Service()
export class AppleAuthProvider extends SocialAuthProvider {
  protected readonly scopes = ['name', 'email'];

  getName() {
    return 'apple' as const;
  }
}
