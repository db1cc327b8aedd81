/*
 * Lets only signed-in users load or open a route; the base class runs the check and calls
 * `onAccessDenied` after a refusal.
 */
import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AuthService } from '../auth';
import { RouteGuardBase } from './route-guard-base';

/** Sends visitors to the login page, which brings them back afterwards. */
@Service()
export class AuthGuard extends RouteGuardBase {
  static readonly DATA_KEY = 'authGuard';

  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);

  getOptionsKey(): string {
    return AuthGuard.DATA_KEY;
  }

  async canActivateOrLoad(): Promise<boolean> {
    await this.auth.ready();
    return this.auth.isAuthenticated();
  }

  onAccessDenied(returnURL: string): void {
    // Not awaited, so the guard can return its refusal while the new navigation gets under way.
    void this.router.navigate(['/login'], { queryParams: { returnURL } });
  }
}
