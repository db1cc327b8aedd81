/*
 * Serves the account page at the empty path, loading it on demand.
 */
import type { Routes } from '@angular/router';

export const AccountRoutesPrimaryModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./account-overview-page').then((m) => m.AccountOverviewPage),
  },
];
