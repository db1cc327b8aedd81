import type { Routes } from '@angular/router';
import { AccessGuard } from '#core';
import { CanDeactivateGuard } from '#navigation';

/** The router loads the page's code only after the guard has admitted the user. */
export const AdminToolsPageModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./admin-tools-page').then((m) => m.AdminToolsPage),
    canActivate: [AccessGuard],
    canDeactivate: [CanDeactivateGuard],
    data: { accessGuard: { allowedRoles: ['admin'], failureRoute: ['/'] } },
  },
];
