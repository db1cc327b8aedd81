import type { Routes } from '@angular/router';

/** The page at "news" in the main outlet. */
export const ContentRoutesPrimaryModule: Routes = [
  {
    path: '',
    loadChildren: () => import('./content-overview-page').then((m) => m.ContentOverviewPageModule),
  },
];
