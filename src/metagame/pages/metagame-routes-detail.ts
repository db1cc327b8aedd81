/*
 * Maps four paths to pages whose code is fetched through a dynamic import when the router loads
 * the path. The import resolves to the page's own route list, which Angular then places below that
 * path.
 */
import type { Routes } from '@angular/router';

/** The pages below "metagame" in the detail outlet. */
export const MetagameRoutesDetailModule: Routes = [
  {
    path: 'top-cards',
    loadChildren: () =>
      import('./top-cards/metagame-top-cards-page').then((m) => m.MetagameCardsPageModule),
  },
  {
    path: 'results-list',
    loadChildren: () =>
      import('./results/metagame-results-list-page').then((m) => m.MetagameResultsListPageModule),
  },
  {
    path: 'results-detail',
    loadChildren: () =>
      import('./results/metagame-results-detail-page').then(
        (m) => m.MetagameResultsDetailPageModule,
      ),
  },
  {
    path: 'recent-events',
    loadChildren: () =>
      import('./results/metagame-recent-events-page').then((m) => m.MetagameRecentEventsPageModule),
  },
];
