import type { Routes } from '@angular/router';
import { DisableMenusGuard } from '#app/menu';
import { CanDeactivateGuard } from '#app/navigation';
import { BETA_ACCESS_REQUIRED } from '#core';

export const SplashPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./splash-page').then((m) => m.SplashPage),
    canActivate: BETA_ACCESS_REQUIRED ? [DisableMenusGuard] : [],
    canDeactivate: [CanDeactivateGuard],
  },
];
