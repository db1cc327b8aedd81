import { inject, Service } from '@angular/core';
import { type QueryParamsHandling, Router } from '@angular/router';
import { getQueryParams } from '../urls';
import { AuthService } from '../auth';
import { RouteGuardBase } from './route-guard-base';

export interface AccessGuardOptions {
  /** A signed-in user needs one of these; "anonymous" admits visitors. */
  allowedRoles?: readonly string[];
  /** A signed-in user needs all of these besides; "anonymous" admits visitors. */
  requiredRoles?: readonly string[];
  /** The route to which refused users are sent. Without it the navigation just stops. */
  failureRoute?: string | readonly unknown[];
  /** Leaves out the query parameter `originURL`. */
  silent?: boolean;
  queryParamsHandling?: QueryParamsHandling;
}

/** Admits to a route by role; the options stand in the route's data under "accessGuard". */
@Service()
export class AccessGuard extends RouteGuardBase<AccessGuardOptions> {
  static readonly DATA_KEY = 'accessGuard';

  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);

  getOptionsKey(): string {
    return AccessGuard.DATA_KEY;
  }

  async canActivateOrLoad(_url: string, options: AccessGuardOptions): Promise<boolean> {
    const { allowedRoles = [], requiredRoles = [] } = options;
    await this.auth.ready();
    if (!this.auth.isAuthenticated()) {
      return allowedRoles.includes('anonymous') || requiredRoles.includes('anonymous');
    }
    const isHeld = (role: string) => this.auth.is(role);
    return allowedRoles.some(isHeld) && requiredRoles.every(isHeld);
  }

  onAccessDenied(url: string, options: AccessGuardOptions): void {
    const { failureRoute, silent, queryParamsHandling } = options;
    if (!failureRoute) return;
    const queryParams = {
      ...(queryParamsHandling && getQueryParams()),
      ...(!silent && { originURL: url }),
    };
    void this.router.navigate([failureRoute].flat(), { queryParams, queryParamsHandling });
  }
}
