/*
 * Lays out the three steps of the signup wizard, each loaded lazily and wrapped by `step` in the
 * same two guards. Only the entry step passes options to SignupGuard, so only there can that guard
 * send the visitor on to `register`.
 */
import type { Route, Routes } from '@angular/router';
import { EnableMenusGuard } from '#shell/menu';
import { AccessGuard, type AccessGuardOptions } from '#core';
import { linkedEmailOf, SignupGuard, type SignupGuardOptions } from './signup-guard';

const accessGuard: AccessGuardOptions = {
  requiredRoles: ['anonymous'],
  failureRoute: ['/'],
  queryParamsHandling: 'merge',
  silent: true,
};

const signupGuard: SignupGuardOptions = {
  nextRoute: ['/', 'signup', 'register'],
  nextWhen: (user, _status, url) => !!user || !!linkedEmailOf(url),
};

/**
 * The route's own data is spread last, so a step could replace `accessGuard` as a whole.
 */
function step(route: Route): Route {
  return {
    ...route,
    canActivate: [AccessGuard, SignupGuard],
    data: { accessGuard, ...route.data },
  };
}

export const SignupRoutesPrimaryModule: Routes = [
  {
    path: '',
    canDeactivate: [EnableMenusGuard],
    children: [
      step({
        path: '',
        pathMatch: 'full',
        loadComponent: () => import('./email-submit-page').then((m) => m.EmailSubmitPage),
        data: { signupGuard },
      }),
      step({
        path: 'register',
        loadComponent: () => import('./register-overview-page').then((m) => m.RegisterOverviewPage),
      }),
      step({
        path: 'account',
        loadComponent: () => import('./register-account-page').then((m) => m.RegisterAccountPage),
      }),
    ],
  },
];
