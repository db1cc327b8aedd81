/*
 * Serves the splash page lazily, and puts DisableMenusGuard in front only while beta access is
 * required; CanDeactivateGuard applies either way.
 */
import type { Routes } from '@angular/router';
import { DisableMenusGuard } from '#shell/menu';
import { CanDeactivateGuard } from '#navigation';
import { BETA_ACCESS_REQUIRED } from '#core';

export const SplashPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./splash-page').then((m) => m.SplashPage),
    canActivate: BETA_ACCESS_REQUIRED ? [DisableMenusGuard] : [],
    canDeactivate: [CanDeactivateGuard],
  },
];
