import type { Routes } from '@angular/router';


/** The pages below "cards" in the main outlet. */
export const CardsRoutesPrimaryModule: Routes = [
  {
    path: '',
    loadComponent: () => import('./overview/cards-overview-page').then((m) => m.CardsOverviewPage),
  },
];
