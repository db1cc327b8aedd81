/*
 * Maps paths to pages whose code comes by dynamic import; `details` also carries a preload flag in
 * its data.
 */
import type { Routes } from '@angular/router';

/** The pages below "cards" in the detail outlet. */
export const CardsRoutesDetailModule: Routes = [
  {
    path: 'details',
    loadChildren: () => import('./detail/cards-detail-routes').then((m) => m.CardsDetailPageModule),
    data: { preload: true },
  },
  {
    path: 'price-motion',
    loadComponent: () =>
      import('./movers/cards-price-motion-page').then((m) => m.CardsPriceMotionPage),
  },
  {
    path: 'search-options',
    loadChildren: () => import('#search/options').then((m) => m.CardsSearchOptionsPageModule),
  },
  {
    path: 'sets-stats/:code',
    // This route has no component of its own, so its child routes inherit the `code` parameter.
    loadChildren: () =>
      import('./set-stats/set-stats-page-module').then((m) => m.SetStatsPageModule),
  },
];
